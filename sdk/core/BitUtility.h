#pragma once
#include <cstdint>

namespace sdk {

// Packs small numbers into one byte, each with `count` bits from bit `offset` on.
struct BitUtility {
  static constexpr std::uint8_t Pack(std::uint8_t existingByte, int value, int offset, int count) {
    const int mask = (1 << count) - 1;
    return static_cast<std::uint8_t>((existingByte & ~(mask << offset)) | ((value & mask) << offset));
  }
  static constexpr int Unpack(std::uint8_t packedByte, int offset, int count) {
    return (packedByte >> offset) & ((1 << count) - 1);
  }
};

}  // namespace sdk
