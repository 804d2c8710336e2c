#pragma once
#include <string>
#include <string_view>

namespace google::protobuf {
class Struct;
class Value;
}  // namespace google::protobuf

// Converts save data between the protocol's structures and JSON. All numbers become doubles: write values that need
// more than 53 bits as texts. Include this header only in .cpp files, together with the protocol's generated headers.
namespace server {

std::string JsonFromStruct(const google::protobuf::Struct& structure);  // returns one object
// Throws InvalidData if `json` is not an object. An empty text gives an empty structure.
google::protobuf::Struct StructFromJson(const std::string& json);

// The same for a single value, such as a text, a list or "null".
std::string JsonFromValue(const google::protobuf::Value& value);
google::protobuf::Value ValueFromJson(const std::string& json);

// Bytes are sent as a structure whose only member "@nakamabytes" is their Base64 text. JsonFromValue returns that text
// in place of the structure.
google::protobuf::Value WrapBytes(std::string_view bytes);
bool TryUnwrapBytes(const google::protobuf::Struct& structure, std::string& bytes);

}  // namespace server
