#include "base/Errors.h"

#include <cxxabi.h>

#include <algorithm>

#include "base/Letters.h"
#include "base/Text.h"

namespace base {

std::string GivenText(std::string text, const char* name) {
  if (IsBlank(text)) throw ArgumentNullError(name);
  return text;
}

std::string TypeNameOf(const std::exception_ptr& error) {
  if (!error) return "";
  try {
    std::rethrow_exception(error);
  } catch (...) {
    std::string name = TypeName(*abi::__cxa_current_exception_type());
    name.resize(std::min(name.find('<'), name.size()));
    const std::size_t start = name.rfind(':');
    return start == name.npos ? name : name.substr(start + 1);
  }
}

std::exception_ptr CauseOf(const std::exception_ptr& error) {
  const auto* known = As<Error>(error);
  return known ? known->Cause() : nullptr;
}

static std::string KindOf(const std::exception_ptr& error) {
  std::string text = TypeNameOf(error);
  if (const auto* rpc = As<RpcError>(error)) text += " " + std::to_string(rpc->status);
  if (const auto* socket = As<SocketError>(error)) text += " " + std::to_string(socket->code);
  if (const auto* argument = As<ArgumentError>(error)) text += " '" + argument->parameter + "'";
  return text;
}

std::string MessageOf(const std::exception_ptr& error) {
  if (!error) return "";
  const auto* known = As<std::exception>(error);
  const std::string message = known ? known->what() : "unknown exception";
  return message.empty() ? KindOf(error) : message;  // a server may send an error without a message
}

static std::string DescribeAlone(const std::exception_ptr& error) {
  const std::string message = MessageOf(error), kind = KindOf(error);
  const auto* known = As<Error>(error);
  const bool isPlain = !known || typeid(*known) == typeid(Error);
  return isPlain || message == kind ? message : message + " (" + kind + ")";
}

std::string Describe(const std::exception_ptr& error) {
  std::string text;
  for (const std::exception_ptr& one : EnumerateExceptions(error)) {
    text += (text.empty() ? "" : " <- ") + DescribeAlone(one);
  }
  return text;
}

std::vector<std::exception_ptr> EnumerateExceptions(const std::exception_ptr& error) {
  std::vector<std::exception_ptr> found, open = {error};
  while (!open.empty()) {
    const std::exception_ptr next = open.back();
    open.pop_back();
    if (!next || std::ranges::find(found, next) != found.end()) continue;
    found.push_back(next);
    if (const auto* several = As<AggregateError>(next)) {
      open.insert(open.end(), several->errors.rbegin(), several->errors.rend());
    } else {
      open.push_back(CauseOf(next));
    }
  }
  return found;
}

}  // namespace base
