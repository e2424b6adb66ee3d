/** Puts the local school under the address of the app, which `ng serve` answers. */
export default {
  '/local': {
    target: `http://127.0.0.1:${process.env.SCHOOL_PORT ?? 3000}`,
    // A reply that never comes must not turn into an error 500 on the way.
    configure: (proxy) => proxy.on('error', (_error, request) => request.socket.destroy()),
  },
};
