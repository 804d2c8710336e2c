#pragma once
#include <memory>
#include <utility>

namespace base {

// For whoever asks for something that is answered later: an answer that comes too late does nothing.
//
//   Turn showing;
//   ShowVideo(showing.Only([this](bool watched) { Reward(watched); }));
//
// Next, and the end of the Turn with its owner, drop what is under way. A routine asks by itself:
//
//   const Turn::Moment mine = showing.Now();
//   co_await Seconds(1);
//   if (!mine) co_return;
//
// Main thread only.
class Turn {
 public:
  class Moment {
   public:
    explicit operator bool() const { return !turn_.expired(); }  // no Next has come since

   private:
    friend class Turn;
    explicit Moment(const std::shared_ptr<char>& turn) : turn_(turn) {}
    std::weak_ptr<char> turn_;
  };

  Turn() = default;
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;

  Moment Now() const {
    if (!turn_) turn_ = std::make_shared<char>();
    return Moment(turn_);
  }
  void Next() { turn_.reset(); }

  // The callback, which does nothing once this turn is over.
  template <class Callback>
  auto Only(Callback callback) const {
    return [moment = Now(), callback = std::move(callback)]<class... Args>(Args&&... args) {
      if (moment) callback(std::forward<Args>(args)...);
    };
  }

 private:
  mutable std::shared_ptr<char> turn_;
};

}  // namespace base
