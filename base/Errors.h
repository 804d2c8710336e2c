#pragma once
#include <exception>
#include <string>
#include <vector>

// Error classes that callers distinguish, for the SDK and the server client. Game code throws std::runtime_error.
namespace base {

class Error : public std::exception {
 public:
  explicit Error(std::string message, std::exception_ptr cause = nullptr)
      : message_(std::move(message)), cause_(std::move(cause)) {}
  const char* what() const noexcept override { return message_.c_str(); }
  const std::exception_ptr& Cause() const { return cause_; }

 private:
  std::string message_;
  std::exception_ptr cause_;
};

// The caller passed an invalid argument. The message does not contain the name of the parameter.
struct ArgumentError : Error {
  ArgumentError(std::string message, std::string name) : Error(std::move(message)), parameter(std::move(name)) {}
  std::string parameter;
};
struct ArgumentNullError : ArgumentError {
  explicit ArgumentNullError(std::string name, std::string message = "Value cannot be null.")
      : ArgumentError(std::move(message), std::move(name)) {}
};
struct ArgumentRangeError : ArgumentError {
  ArgumentRangeError(std::string message, std::string name, std::string value)
      : ArgumentError(std::move(message), std::move(name)), actual(std::move(value)) {}
  std::string actual;
};

struct InvalidOperation : Error {
  using Error::Error;
};
struct ObjectDisposed : InvalidOperation {
  using InvalidOperation::InvalidOperation;
};
struct NotSupported : Error {
  using Error::Error;
};
struct FormatError : Error {
  using Error::Error;
};
struct InvalidData : Error {
  using Error::Error;
};
struct TimeoutError : Error {
  using Error::Error;
};
struct IoError : Error {
  using Error::Error;
};
struct FileNotFound : IoError {
  using IoError::IoError;
};
struct HttpError : Error {
  using Error::Error;
};
struct SocketError : Error {
  SocketError(std::string message, int number, std::exception_ptr cause = nullptr)
      : Error(std::move(message), std::move(cause)), code(number) {}
  int code;
};
struct RpcError : Error {
  RpcError(int number, std::string text, std::exception_ptr cause = nullptr)
      : Error(text, std::move(cause)), status(number), detail(std::move(text)) {}
  int status;  // the status code of gRPC, 0 to 16
  std::string detail;
};

// Several operations failed. The cause of this error is the first of their errors.
struct AggregateError : Error {
  AggregateError(std::string message, std::vector<std::exception_ptr> all)
      : Error(std::move(message), all.empty() ? nullptr : all.front()), errors(std::move(all)) {}
  std::vector<std::exception_ptr> errors;
};

// Returns `value`. Throws ArgumentNullError with the parameter's name if the pointer or function is null:
//
//   Sync::Sync(std::shared_ptr<Files> files) : files_(base::Given(std::move(files), "files")) {}
template <class T>
T Given(T value, const char* name) {
  if (!value) throw ArgumentNullError(name);
  return value;
}
// The same for a text, which must contain more than white space.
std::string GivenText(std::string text, const char* name);

// ---- inspecting a caught exception; `error` may be null ----

std::string MessageOf(const std::exception_ptr& error);
std::string TypeNameOf(const std::exception_ptr& error);  // "TimeoutError"
std::exception_ptr CauseOf(const std::exception_ptr& error);

// A line for the log: the message, the type and number of the error, then the same for each cause:
// "no answer (RpcError 14) <- connection refused (SocketError 111)".
std::string Describe(const std::exception_ptr& error);

// The error and all its causes, including those of the errors in an AggregateError. Each once, outermost first.
std::vector<std::exception_ptr> EnumerateExceptions(const std::exception_ptr& error);

// The error as a T, or null if it has another type. Valid as long as `error` exists.
template <class T>
const T* As(const std::exception_ptr& error) {
  if (!error) return nullptr;
  try {
    std::rethrow_exception(error);
  } catch (const T& found) {
    return &found;
  } catch (...) {
    return nullptr;
  }
}

}  // namespace base
