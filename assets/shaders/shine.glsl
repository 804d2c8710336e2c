// The reflection of a light: a sharp glint in a soft one, to the 90th and the 12th power. Much faster than pow.
float Shine(float facing) {
  float by2 = facing * facing, by4 = by2 * by2, by8 = by4 * by4, by16 = by8 * by8, by32 = by16 * by16;
  return 0.55 * smoothstep(0.25, 0.75, by32 * by32 * by16 * by8 * by2) + 0.10 * by8 * by4;
}
