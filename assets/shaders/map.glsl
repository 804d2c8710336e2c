// Lengths on the map of the world, which is seen from so far.
float Pixel() { return -eye.z * 0.00036; }  // of a screen 1080 wide
float Shallows() { return min(62.0 * Pixel(), 15.0); }  // how far they reach from a coast
float Thickness() { return min(34.0 * Pixel(), 5.0); }
