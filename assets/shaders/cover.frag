void main() {}  // writes only the depth
