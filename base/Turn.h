#pragma once
#include <memory>
#include <utility>

namespace base {

// Makes late answers harmless: a callback made by Only does nothing after Next, or after its Turn was destroyed.
//
//   Turn showing;
//   ShowVideo(showing.Only([this](bool watched) { Reward(watched); }));
//
// A routine checks this itself:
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
    explicit operator bool() const { return !turn_.expired(); }  // false after Next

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

  // Wraps the callback. The result does nothing after Next.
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
