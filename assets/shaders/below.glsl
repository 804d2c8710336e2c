// 1 below the first value, 0 above the second, smooth between them.
float Below(float low, float high, float x) { return 1.0 - smoothstep(low, high, x); }
