#pragma once
#include <memory>
#include <string>

namespace sdk {

class IAdCounter {
 public:
  virtual ~IAdCounter() = default;
  virtual void Set(int count) = 0;
  virtual int Get() const = 0;
  void Increment() { Set(Get() + 1); }

  // ---- for callers outside this game ----
  void Decrement() { Set(Get() - 1); }
};

// Stored in the preferences: counts since the installation.
class StoredAdCounter : public IAdCounter {
 public:
  explicit StoredAdCounter(std::string key) : key_(std::move(key)) {}
  void Set(int count) override;
  int Get() const override;

 private:
  const std::string key_;
};

// Counts how many adverts of one format were shown, and watched to their end. A counter may be null and then reads as
// 0.
class AdStatistics {
 public:
  AdStatistics(std::shared_ptr<IAdCounter> shown, std::shared_ptr<IAdCounter> watched)
      : shown_(std::move(shown)), watched_(std::move(watched)) {}
  int Shown() const { return shown_ ? shown_->Get() : 0; }
  int Watched() const { return watched_ ? watched_->Get() : 0; }
  void AddShown() const {
    if (shown_) shown_->Increment();
  }
  void AddWatched() const {
    if (watched_) watched_->Increment();
  }

 private:
  const std::shared_ptr<IAdCounter> shown_, watched_;
};

}  // namespace sdk
