#pragma once
#include <cstdint>
#include <string>

namespace game {

// The preferences of one part of the game. The key "Foo" is stored as "Morvik_<prefix>_Foo", with the prefix that the
// derived class returns.
class AbstractPersistenceController {
 public:
  virtual ~AbstractPersistenceController() = default;

  bool GetBool(const std::string& key, bool otherwise = false) const;
  int GetInt(const std::string& key, int otherwise = 0) const;
  std::int64_t GetLong(const std::string& key, std::int64_t otherwise = 0) const;  // throws if the text is not a number
  float GetFloat(const std::string& key, float otherwise = 0) const;
  std::string GetString(const std::string& key, const std::string& otherwise = "") const;

  void SetBool(const std::string& key, bool value) const;
  void SetInt(const std::string& key, int value) const;
  void SetLong(const std::string& key, std::int64_t value) const;
  void SetFloat(const std::string& key, float value) const;
  void SetString(const std::string& key, const std::string& value) const;

  bool HasKey(const std::string& key) const;
  void DeleteKey(const std::string& key) const;

  // ---- for callers outside this game ----
  void Save() const;  // blocks until everything is on the disk

 protected:
  virtual std::string KeyPrefix() const = 0;

 private:
  std::string FullKey(const std::string& key) const;
};

}  // namespace game
