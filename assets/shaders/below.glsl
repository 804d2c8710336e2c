// Returns 1 below `low`, 0 above `high`, and a smooth blend between them.
float Below(float low, float high, float x) {
  float part = clamp((high - x) * (1.0 / (high - low)), 0.0, 1.0);
  return part * part * (3.0 - 2.0 * part);
}
