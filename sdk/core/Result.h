#pragma once
#include <concepts>
#include <exception>
#include <functional>
#include <string>
#include <type_traits>
#include <utility>

#include "base/Errors.h"
#include "base/Record.h"
#include "base/SharedTask.h"
#include "base/Text.h"

// The result of an operation that can fail in expected ways: a success, usually with a value, or an error with a code
// from the operation's own enumeration. Await a task before using its result: `(co_await Load()).Map(Decode)`. An
// asynchronous step can follow, too: `co_await result.BindAsync(Send)`.
//
//   Result<Profile, LoadError> Load();    // with a value
//   Result<SaveError> Save();             // without
namespace sdk {

template <class Code>
class Error {
 public:
  Error() = default;
  Error(Code code) : Code_(code) {}
  Error(Code code, std::string message, std::exception_ptr exception = nullptr)
      : Code_(code), message_(std::move(message)), exception_(std::move(exception)) {}
  Error(Code code, std::exception_ptr exception) : Error(code, base::MessageOf(exception), exception) {}

  Code GetCode() const { return Code_; }
  const std::string& Message() const { return message_; }
  const std::exception_ptr& Exception() const { return exception_; }
  bool HasException() const { return exception_ != nullptr; }
  template <class Other>
  Error<Other> As(Other code) const {
    return {code, message_, exception_};
  }

  bool operator==(const Error& other) const { return Code_ == other.Code_; }  // ignores the message
  // For the log: the message with the type, number and causes of the exception.
  std::string Describe() const {
    if (!exception_) return message_;
    const std::string cause = base::Describe(exception_);
    return cause.starts_with(message_) ? cause : message_ + " <- " + cause;
  }
  std::string ToText() const {
    const std::string text = base::NameOf(Code_) + ": \"" + message_ + "\"";
    return exception_ ? text + " (" + base::TypeNameOf(exception_) + ")" : text;
  }

 private:
  Code Code_{};
  std::string message_;
  std::exception_ptr exception_;
};

// Returns the name of the type if the value has no text.
template <class T>
std::string TextOf(const T& value) {
  if constexpr (std::is_pointer_v<T>) {
    if (!value) return "null";
  }
  if constexpr (std::is_enum_v<T>) {
    return base::NameOf(value);
  } else if constexpr (std::is_same_v<T, bool>) {
    return value ? "True" : "False";
  } else if constexpr (std::is_convertible_v<T, base::TextValue>) {
    return base::Format("{}", value);
  } else if constexpr (requires { value.ToText(); }) {
    return value.ToText();
  } else if constexpr (requires { value ? *value : *value; }) {
    return value ? TextOf(*value) : "null";
  } else {
    return base::TypeName(typeid(T));
  }
}

struct Done {  // the value of a success without a value
  bool operator==(const Done&) const = default;
};

template <class T, class Code = void>
class Result {
 public:
  Result(T value) : value_(std::move(value)), isSuccess_(true) {}
  Result(Code code) : error_(code) {}
  Result(Error<Code> error, T value = T()) : value_(std::move(value)), error_(std::move(error)) {}
  static Result Success(T value = T()) { return Result(std::move(value)); }
  static Result Failure(Error<Code> error, T value = T()) { return Result(std::move(error), std::move(value)); }

  bool IsSuccess() const { return isSuccess_; }
  bool IsFailure() const { return !isSuccess_; }
  const T& Value() const { return value_; }  // for a failure: the value that it was given, or T()
  const Error<Code>& GetError() const { return error_; }
  bool TryGetValue(T& value) const {
    value = value_;
    return isSuccess_;
  }
  bool operator==(const Result& other) const {  // ignores the values of failures
    if (isSuccess_ != other.isSuccess_) return false;
    return isSuccess_ ? value_ == other.value_ : error_ == other.error_;
  }
  std::string ToText() const {  // "Success(4)", or "Failure(Lost: "gone")"
    if (!isSuccess_) return "Failure(" + error_.ToText() + ")";
    if constexpr (std::is_same_v<T, Done>) return "Success";
    return "Success(" + TextOf(value_) + ")";
  }

  // Functions that are called for a success get its value, or no argument if it has none.

  template <class Action>
  Result OnFailure(Action action) const {
    if (!isSuccess_) action(error_);
    return *this;
  }
  template <class Function>
  auto Map(Function function) const {
    using Mapped = Result<decltype(Pass(function, value_)), Code>;
    return isSuccess_ ? Mapped(Pass(function, value_)) : Mapped(error_);
  }
  template <class Function>
  auto Bind(Function function) const {
    using Bound = decltype(Pass(function, value_));
    return isSuccess_ ? Pass(function, value_) : Bound(error_);
  }
  template <class Predicate>
  Result Ensure(Predicate predicate, Error<Code> error) const {
    return !isSuccess_ || Pass(predicate, value_) ? *this : Result(std::move(error));
  }
  template <class Predicate, class ErrorFactory>
    requires(std::invocable<ErrorFactory, const T&> || std::invocable<ErrorFactory>)
  Result Ensure(Predicate predicate, ErrorFactory errorFactory) const {
    return !isSuccess_ || Pass(predicate, value_) ? *this : Result(Error<Code>(Pass(errorFactory, value_)));
  }
  T GetValueOrDefault(T otherwise = T()) const { return isSuccess_ ? value_ : std::move(otherwise); }
  template <class Factory>
    requires std::invocable<Factory>
  T GetValueOrDefault(Factory otherwise) const {
    return isSuccess_ ? value_ : T(otherwise());
  }
  template <class Factory>
    requires std::invocable<Factory, const Error<Code>&>
  T GetValueOrDefault(Factory otherwise) const {
    return isSuccess_ ? value_ : T(otherwise(error_));
  }
  template <class Success, class Failure>
  auto Match(Success success, Failure failure) const {
    return isSuccess_ ? Pass(success, value_) : failure(error_);
  }

  template <class Function>
  auto BindAsync(Function function) const {
    using Bound = decltype(Pass(function, value_).Result());
    return [](Result self, Function then) -> base::SharedTask<Bound> {
      if (!self.isSuccess_) co_return self.error_;
      co_return co_await Pass(then, self.value_);
    }(*this, std::move(function));
  }
  template <class Predicate>
  base::SharedTask<Result> EnsureAsync(Predicate predicate, Error<Code> error) const {
    return EnsureAsync(std::move(predicate), [error = std::move(error)](const T&) { return error; });
  }
  template <class Predicate, class ErrorFactory>
    requires(std::invocable<ErrorFactory, const T&> || std::invocable<ErrorFactory>)
  base::SharedTask<Result> EnsureAsync(Predicate predicate, ErrorFactory errorFactory) const {
    return [](Result self, Predicate holds, ErrorFactory otherwise) -> base::SharedTask<Result> {
      if (!self.isSuccess_ || co_await Pass(holds, self.value_)) co_return self;
      co_return Error<Code>(Pass(otherwise, self.value_));
    }(*this, std::move(predicate), std::move(errorFactory));
  }

  // ---- for callers outside this game ----
  template <class Action>
  Result OnSuccess(Action action) const {
    if (isSuccess_) Pass(action, value_);
    return *this;
  }
  template <class Mapper>
  auto MapError(Mapper mapper) const {
    using Other = std::decay_t<decltype(mapper(error_).GetCode())>;
    return isSuccess_ ? Result<T, Other>(value_) : Result<T, Other>(mapper(error_));
  }
  template <class Action>
  base::SharedTask<Result> OnSuccessAsync(Action action) const {
    return [](Result self, Action then) -> base::SharedTask<Result> {
      if (self.isSuccess_) co_await Pass(then, self.value_);
      co_return self;
    }(*this, std::move(action));
  }
  template <class Action>
  base::SharedTask<Result> OnFailureAsync(Action action) const {
    return [](Result self, Action then) -> base::SharedTask<Result> {
      if (!self.isSuccess_) co_await then(self.error_);
      co_return self;
    }(*this, std::move(action));
  }
  template <class Function>
  auto MapAsync(Function function) const {
    using Mapped = Result<decltype(Pass(function, value_).Result()), Code>;
    return [](Result self, Function then) -> base::SharedTask<Mapped> {
      if (!self.isSuccess_) co_return self.error_;
      co_return co_await Pass(then, self.value_);
    }(*this, std::move(function));
  }
  template <class Factory>
  base::SharedTask<T> GetValueOrDefaultAsync(Factory factory) const {
    return [](Result self, Factory otherwise) -> base::SharedTask<T> {
      if (self.isSuccess_) co_return self.value_;
      if constexpr (std::invocable<Factory>) {
        co_return co_await otherwise();
      } else {
        co_return co_await otherwise(self.error_);
      }
    }(*this, std::move(factory));
  }
  template <class Success, class Failure>
  auto MatchAsync(Success success, Failure failure) const {
    using Answer = decltype(failure(error_));
    return [](Result self, Success onSuccess, Failure onFailure) -> Answer {
      co_return co_await self.Match(std::ref(onSuccess), std::ref(onFailure));
    }(*this, std::move(success), std::move(failure));
  }

 protected:
  template <class Function>
  static auto Pass(Function& function, const T& value) {
    if constexpr (std::is_same_v<T, Done> && std::invocable<Function&>) {
      return function();
    } else {
      return function(value);
    }
  }

 private:
  T value_{};
  Error<Code> error_;
  bool isSuccess_ = false;
};

// A result whose success has no value.
template <class Code>
class Result<Code, void> : public Result<Done, Code> {
 public:
  using Base = Result<Done, Code>;
  using Base::Base;
  Result(Base result) : Base(std::move(result)) {}
  static Result Success() { return Base(Done()); }
  static Result Failure(Error<Code> error) { return Base(std::move(error)); }
};

// Returns a success with the function's value, or a failure with this code if it throws. Cancelled passes through.
template <class Code, class Function>
auto Try(Function function, Code failure) {
  using Value = std::decay_t<std::invoke_result_t<Function>>;
  using Kept = std::conditional_t<std::is_void_v<Value>, Done, Value>;
  try {
    if constexpr (std::is_void_v<Value>) {
      function();
      return Result<Kept, Code>(Done());
    } else {
      return Result<Kept, Code>(function());
    }
  } catch (const base::Cancelled&) {
    throw;
  } catch (...) {
    return Result<Kept, Code>(Error<Code>(failure, std::current_exception()));
  }
}

template <class T, class Code>
base::SharedTask<Result<std::conditional_t<std::is_void_v<T>, Done, T>, Code>> TryAsync(base::SharedTask<T> task,
                                                                                        Code failure) {
  try {
    if constexpr (std::is_void_v<T>) {
      co_await task;
      co_return Done();
    } else {
      co_return co_await task;
    }
  } catch (const base::Cancelled&) {
    throw;
  } catch (...) {
    co_return Error<Code>(failure, std::current_exception());
  }
}
// The same with a function that begins the task. If the call throws, that is a failure, too.
template <std::invocable Function, class Code>
auto TryAsync(Function function, Code failure) {
  const auto run = [](Function begin) -> std::invoke_result_t<Function> { co_return co_await begin(); };
  return TryAsync(run(std::move(function)), failure);
}

}  // namespace sdk

template <class Code>
struct std::hash<sdk::Error<Code>> {
  std::size_t operator()(const sdk::Error<Code>& error) const { return std::hash<Code>()(error.GetCode()); }
};
template <class T, class Code>
struct std::hash<sdk::Result<T, Code>> {
  std::size_t operator()(const sdk::Result<T, Code>& result) const {  // equal results have equal hashes
    if (result.IsFailure()) return std::hash<sdk::Error<Code>>()(result.GetError()) * 31 + 1;
    if constexpr (std::is_same_v<T, sdk::Done>) {
      return 0;
    } else {
      return std::hash<T>()(result.Value());
    }
  }
};
template <class Code>
struct std::hash<sdk::Result<Code, void>> : std::hash<sdk::Result<sdk::Done, Code>> {};
