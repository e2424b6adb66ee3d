/** Settings for `ng serve`: passes requests to `/local` on to the local school. */
export default {
  '/local': {
    target: `http://127.0.0.1:${process.env.SCHOOL_PORT ?? 3000}`,
    // If the local school closes the connection without a reply, does the same. The default is an error 500.
    configure: (proxy) => proxy.on('error', (_error, request) => request.socket.destroy()),
  },
};
