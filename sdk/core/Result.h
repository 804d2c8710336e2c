#pragma once
#include <exception>
#include <string>
#include <type_traits>
#include <utility>

#include "base/Errors.h"
#include "base/Record.h"
#include "base/SharedTask.h"
#include "base/Text.h"

// Answers of work that can fail in expected ways: a success with a value, or an error with a code of the caller's own
// enumeration. What a task answers is awaited first: `(co_await Load()).Map(Decode)`.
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

  bool operator==(const Error& other) const { return Code_ == other.Code_; }  // whatever the message
  std::string ToText() const {
    const std::string text = base::NameOf(Code_) + ": \"" + message_ + "\"";
    return exception_ ? text + " (" + base::TypeNameOf(exception_) + ")" : text;
  }

 private:
  Code Code_{};
  std::string message_;
  std::exception_ptr exception_;
};

struct Done {  // the value of a success that has none
  bool operator==(const Done&) const = default;
};

template <class T, class Code>
class Result {
 public:
  Result(T value) : value_(std::move(value)), isSuccess_(true) {}
  Result(Code code) : error_(code) {}
  Result(Error<Code> error, T value = T()) : value_(std::move(value)), error_(std::move(error)) {}
  static Result Success(T value = T()) { return Result(std::move(value)); }
  static Result Failure(Error<Code> error, T value = T()) { return Result(std::move(error), std::move(value)); }

  bool IsSuccess() const { return isSuccess_; }
  bool IsFailure() const { return !isSuccess_; }
  const T& Value() const { return value_; }  // also of a failure: what it was given, or T()
  const Error<Code>& GetError() const { return error_; }
  bool TryGetValue(T& value) const {
    value = value_;
    return isSuccess_;
  }
  bool operator==(const Result& other) const {  // whatever value a failure was given
    if (isSuccess_ != other.isSuccess_) return false;
    return isSuccess_ ? value_ == other.value_ : error_ == other.error_;
  }
  std::string ToText() const {  // "Success(4)", or "Failure(Lost: "gone")"
    if (!isSuccess_) return "Failure(" + error_.ToText() + ")";
    if constexpr (std::is_convertible_v<T, base::TextValue>) return base::Format("Success({})", value_);
    return "Success";
  }

  template <class Action>
  const Result& OnSuccess(Action action) const {
    if (isSuccess_) action(value_);
    return *this;
  }
  template <class Action>
  const Result& OnFailure(Action action) const {
    if (!isSuccess_) action(error_);
    return *this;
  }
  template <class Function>
  auto Map(Function function) const {
    using Mapped = Result<std::invoke_result_t<Function, const T&>, Code>;
    return isSuccess_ ? Mapped(function(value_)) : Mapped(error_);
  }
  template <class Function>
  auto Bind(Function function) const {
    using Bound = std::invoke_result_t<Function, const T&>;
    return isSuccess_ ? function(value_) : Bound(error_);
  }
  template <class Predicate>
  Result Ensure(Predicate predicate, Error<Code> error) const {
    return !isSuccess_ || predicate(value_) ? *this : Result(std::move(error));
  }
  template <class Mapper>
  auto MapError(Mapper mapper) const {
    using Other = std::decay_t<decltype(mapper(error_).GetCode())>;
    return isSuccess_ ? Result<T, Other>(value_) : Result<T, Other>(mapper(error_));
  }
  T GetValueOrDefault(T otherwise = T()) const { return isSuccess_ ? value_ : std::move(otherwise); }
  template <class Success, class Failure>
  auto Match(Success success, Failure failure) const {
    return isSuccess_ ? success(value_) : failure(error_);
  }

 private:
  T value_{};
  Error<Code> error_;
  bool isSuccess_ = false;
};

// Runs the function: a success with its value, or a failure with this code. A cancellation passes through.
template <class Code, class Function>
auto Try(Function function, Code failure) {
  using Value = std::invoke_result_t<Function>;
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
base::SharedTask<Result<T, Code>> TryAsync(base::SharedTask<T> task, Code failure) {
  try {
    co_return co_await task;
  } catch (const base::Cancelled&) {
    throw;
  } catch (...) {
    co_return Error<Code>(failure, std::current_exception());
  }
}

}  // namespace sdk
