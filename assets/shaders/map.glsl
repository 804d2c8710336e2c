// Lengths on the world map, depending on the distance of the camera.
float Pixel() { return -eye.z * 0.00036; }  // of a screen 1080 wide
float Shallows() { return min(62.0 * Pixel(), 15.0); }  // width of the shallow water along a coast
float Thickness() { return min(34.0 * Pixel(), 5.0); }
