#pragma once
#include <stdexcept>
#include <string>

#include "base/Ref.h"

// A simple owner for events, routines and tasks in tests.
struct Actor : base::Referable {
  explicit Actor(std::string called = "Actor") : name(std::move(called)) {}
  std::string LogName() const override { return name; }
  using Referable::Expire;
  void Hear(int value) { heard += std::to_string(value); }
  void Fail(int) { throw std::runtime_error("broken"); }
  std::string name;
  std::string heard;
};
