#pragma once
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <string>

// Makes files unreadable, as on a phone that is still locked or has a damaged flash memory. Replaces them by links to
// two kernel files that not even root can read.
struct Unreadable {
  static void Refuse(const std::string& path) { Hide(path, "/proc/sys/vm/drop_caches"); }  // EACCES
  static void Break(const std::string& path) { Hide(path, "/proc/self/mem"); }             // EIO
  static void GiveBack(const std::string& path) { std::filesystem::rename(Hidden(path), path); }

 private:
  static std::string Hidden(const std::string& path) {
    return testing::TempDir() + "hidden-" + std::to_string(std::hash<std::string>()(path));
  }
  static void Hide(const std::string& path, const char* instead) {
    if (std::filesystem::exists(path)) std::filesystem::rename(path, Hidden(path));
    std::filesystem::create_symlink(instead, path);
  }
};
