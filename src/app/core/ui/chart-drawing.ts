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
// Latin digits, like everywhere in the app, whatever the phone's language is.
Chart.defaults.locale = 'en-US';
Chart.defaults.plugins.legend.display = false;
// The default, "start", puts the text beside its box on pages that are written from right to left.
Chart.defaults.plugins.datalabels = { display: false, textAlign: 'center' };

/** For datasets without a colour. */
const COLOURS = ['primary', 'warning', 'secondary', 'tertiary', 'success', 'danger', 'medium'].map(
  (name) => `var(--ion-color-${name})`,
);

/** Draws the chart, and draws it again when the theme changes. Returns a function that removes the chart. */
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
  const themeColour = (colour: unknown): unknown => {
    if (Array.isArray(colour)) return colour.map(themeColour);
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
    const chosenColour =
      backgroundColor ??
      borderColor ??
      (config.type === 'doughnut' ? COLOURS : COLOURS[index % COLOURS.length]);
    return {
      ...dataset,
      backgroundColor: themeColour(chosenColour),
      // Slices and bars have no border, unless the dataset sets its colour.
      ...((borderColor || config.type === 'line') && {
        borderColor: themeColour(borderColor ?? chosenColour),
      }),
    } as typeof dataset;
  });
  return {
    ...config,
    data: { ...config.data, datasets },
    options: {
      ...qualityFor(canvas),
      ...(theme.direction === 'rtl' ? mirrored(config) : config.options),
    },
  };
}

/** Mirrors the axes for pages that are written from right to left. */
function mirrored({ type, options }: ChartConfiguration): ChartConfiguration['options'] {
  if (type === 'doughnut') return options;
  const { left, right, ...padding } = Object(options?.layout?.padding) as Record<string, number>;
  const { x, y, ...scales } = options?.scales ?? {};
  return {
    ...options,
    // Rotated labels still extend to the left, so they need space there.
    layout: { padding: { ...padding, left: (right ?? 0) + 48, right: left } },
    scales: { ...scales, x: { ...x, reverse: true }, y: { ...y, position: 'right' } },
  };
}

/** A large canvas is slow to draw. So large charts have a lower resolution and no animation. */
function qualityFor(canvas: HTMLCanvasElement): ChartConfiguration['options'] {
  const { clientWidth, clientHeight } = canvas.parentElement!;
  const highestRatio = Math.max(1, Math.sqrt(1_000_000 / (clientWidth * clientHeight)));
  const isStatic = highestRatio < 2 || matchMedia('(prefers-reduced-motion: reduce)').matches;
  return {
    devicePixelRatio: Math.min(devicePixelRatio, highestRatio),
    animation: isStatic ? false : { duration: 400 },
  };
}
