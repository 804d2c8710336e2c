void main() {}  // only its depth counts
