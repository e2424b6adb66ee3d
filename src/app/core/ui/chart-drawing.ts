import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  ChartConfiguration,
  DoughnutController,
  Legend,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  Tooltip,
} from 'chart.js';
import { color } from 'chart.js/helpers';
import labels from 'chartjs-plugin-datalabels';

Chart.register(
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  DoughnutController,
  labels,
  Legend,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  Tooltip,
);
Chart.defaults.maintainAspectRatio = false;
// The digits of all other numbers, also on a phone that has its own.
Chart.defaults.locale = 'en-US';
Chart.defaults.plugins.legend.display = false;
// From right to left, a text that starts at its box would end there.
Chart.defaults.plugins.datalabels = { display: false, textAlign: 'center' };

/** For what comes without a colour of its own. */
const COLOURS = ['primary', 'warning', 'secondary', 'tertiary', 'success', 'danger', 'medium'].map(
  (name) => `var(--ion-color-${name})`,
);

/** Draws the chart, and anew when the theme changes, until the answer is called. */
export function draw(canvas: HTMLCanvasElement, config: ChartConfiguration): () => void {
  let chart = new Chart(canvas, themed(config, canvas));
  const theme = new MutationObserver(() => {
    chart.destroy();
    chart = new Chart(canvas, themed(config, canvas));
  });
  theme.observe(document.body, { attributeFilter: ['color-theme'] });
  return () => {
    theme.disconnect();
    chart.destroy();
  };
}

function themed(config: ChartConfiguration, canvas: HTMLCanvasElement): ChartConfiguration {
  const theme = getComputedStyle(document.body);
  const { defaults } = Chart;
  defaults.color = theme.getPropertyValue('--ink');
  defaults.borderColor = theme.getPropertyValue('--line');
  defaults.elements.arc.borderColor = theme.getPropertyValue('--surface');
  defaults.font.family = theme.fontFamily;
  defaults.font.size = Math.min(0.75 * parseFloat(theme.fontSize), 16);
  Object.assign(defaults.plugins.tooltip, {
    rtl: theme.direction === 'rtl',
    textDirection: theme.direction,
  });

  const isDark = document.body.getAttribute('color-theme') === 'dark';
  const readable = (colour: unknown): unknown => {
    if (Array.isArray(colour)) return colour.map(readable);
    if (typeof colour !== 'string') return colour;
    const variable = /^var\((.+)\)$/.exec(colour)?.[1];
    if (variable) return theme.getPropertyValue(variable);
    return isDark
      ? color(colour)
          .mix(color('white'), 2 / 3)
          .rgbString()
      : colour;
  };
  const datasets = config.data.datasets.map((dataset, index) => {
    const { backgroundColor, borderColor } = dataset;
    const own =
      backgroundColor ??
      borderColor ??
      (config.type === 'doughnut' ? COLOURS : COLOURS[index % COLOURS.length]);
    return {
      ...dataset,
      backgroundColor: readable(own),
      // Slices and bars have no edge unless they are given one.
      ...((borderColor || config.type === 'line') && { borderColor: readable(borderColor ?? own) }),
    } as typeof dataset;
  });
  return {
    ...config,
    data: { ...config.data, datasets },
    options: {
      ...effort(canvas),
      ...(theme.direction === 'rtl' ? mirrored(config) : config.options),
    },
  };
}

/** Days run as the page reads. */
function mirrored({ type, options }: ChartConfiguration): ChartConfiguration['options'] {
  if (type === 'doughnut') return options;
  const { left, right, ...padding } = Object(options?.layout?.padding) as Record<string, number>;
  const { x, y, ...scales } = options?.scales ?? {};
  return {
    ...options,
    // Turned labels still begin at their left, and need room there.
    layout: { padding: { ...padding, left: (right ?? 0) + 20, right: left } },
    scales: { ...scales, x: { ...x, reverse: true }, y: { ...y, position: 'right' } },
  };
}

/** A chart costs as much as its canvas is large: tall ones are drawn less sharply, and stand still. */
function effort(canvas: HTMLCanvasElement): ChartConfiguration['options'] {
  const { clientWidth, clientHeight } = canvas.parentElement!;
  const sharpest = Math.max(1, Math.sqrt(1_000_000 / (clientWidth * clientHeight)));
  const isStill = sharpest < 2 || matchMedia('(prefers-reduced-motion: reduce)').matches;
  return {
    devicePixelRatio: Math.min(devicePixelRatio, sharpest),
    animation: isStill ? false : { duration: 400 },
  };
}
