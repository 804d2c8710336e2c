/*
 * Converts in both directions, but with different means: JSON is read by protobuf's own parser and
 * written by hand. Writing is recursive, as JsonFromValue, JsonFromList and JsonFromStruct call
 * each other down the tree. The bytes wrapper is resolved only in JsonFromValue, so bytes that
 * went through JSON come back as a plain text.
 */
#include "server/core/calls/JsonStruct.h"

#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>

#include <cmath>

#include "base/Errors.h"
#include "base/Record.h"
#include "base/Text.h"
#include "sdk/core/Crypto.h"

namespace server {
using google::protobuf::Struct;
using google::protobuf::Value;

static constexpr const char* bytesWrapper = "@nakamabytes";

Value WrapBytes(std::string_view bytes) {
  Value value;
  (*value.mutable_struct_value()->mutable_fields())[bytesWrapper].set_string_value(sdk::Crypto::ToBase64(bytes));
  return value;
}

bool TryUnwrapBytes(const Struct& structure, std::string& bytes) {
  bytes.clear();
  const auto& fields = structure.fields();
  const auto wrapped = fields.find(bytesWrapper);
  // A second member makes it an ordinary structure: {"@nakamabytes":"AQI=","a":1} is not
  // unwrapped.
  if (fields.size() != 1 || wrapped == fields.end() || !wrapped->second.has_string_value()) return false;
  std::string text = wrapped->second.string_value();
  // Removes the space and the codes 9 to 13, such as tab and line feed, so "AQ I=\n" is decoded as
  // "AQI=".
  std::erase_if(text, [](char letter) { return letter == ' ' || (letter >= '\t' && letter <= '\r'); });
  try {
    bytes = sdk::Crypto::FromBase64(text);
    return true;
  } catch (const base::InvalidData&) {
    return false;
  }
}

template <class Message>
static Message FromJson(const std::string& json) {
  Message message;
  const auto status = google::protobuf::util::JsonStringToMessage(json, &message);
  if (!status.ok())
    throw base::InvalidData("The JSON cannot be converted to a protobuf Struct: " + std::string(status.message()));
  return message;
}

// Protobuf maps have no fixed order, so equal structures can give texts with a different order of
// members.
std::string JsonFromStruct(const Struct& structure) {
  std::string members;
  for (const auto& [name, value] : structure.fields()) {
    members += (members.empty() ? "" : ",") + base::JsonOf(name) + ":" + JsonFromValue(value);
  }
  return "{" + members + "}";
}
Struct StructFromJson(const std::string& json) { return json.empty() ? Struct() : FromJson<Struct>(json); }

static std::string JsonFromList(const google::protobuf::ListValue& list) {
  std::string elements;
  for (const Value& value : list.values()) elements += (elements.empty() ? "" : ",") + JsonFromValue(value);
  return "[" + elements + "]";
}

// Bytes become a text. Values without a kind, and non-finite numbers, become null.
std::string JsonFromValue(const Value& value) {
  switch (value.kind_case()) {
    case Value::kNumberValue:
      // JSON has no notation for NaN or infinity.
      return std::isfinite(value.number_value()) ? base::Format("{}", value.number_value()) : "null";
    case Value::kStringValue:
      return base::JsonOf(value.string_value());
    case Value::kBoolValue:
      return base::JsonOf(value.bool_value());
    case Value::kListValue:
      return JsonFromList(value.list_value());
    case Value::kStructValue:
      // If the Base64 text cannot be decoded, the structure is written as an ordinary object,
      // wrapper name included.
      if (std::string bytes; TryUnwrapBytes(value.struct_value(), bytes)) {
        return base::JsonOf(sdk::Crypto::ToBase64(bytes));
      }
      return JsonFromStruct(value.struct_value());
    default:
      return "null";
  }
}
// An empty text is no valid JSON, so it is read as null.
Value ValueFromJson(const std::string& json) { return FromJson<Value>(json.empty() ? "null" : json); }

}  // namespace server
