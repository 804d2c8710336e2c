#pragma once
#include <string>
#include <string_view>

namespace google::protobuf {
class Struct;
class Value;
}  // namespace google::protobuf

// Save data travels as the protocol's structures and is JSON here. All numbers become doubles on the way: whatever
// needs more than 53 bits has to be a text. Only for .cpp files that know the messages.
namespace server {

std::string JsonFromStruct(const google::protobuf::Struct& structure);  // one object
google::protobuf::Struct StructFromJson(const std::string& json);       // throws InvalidData when it is no object

// The same for a single value, such as a text, a list or "null".
std::string JsonFromValue(const google::protobuf::Value& value);
google::protobuf::Value ValueFromJson(const std::string& json);

// Bytes travel as a structure whose only member "@nakamabytes" is their Base64 text, which is all that JSON has of
// them.
google::protobuf::Value WrapBytes(std::string_view bytes);
bool TryUnwrapBytes(const google::protobuf::Struct& structure, std::string& bytes);

}  // namespace server
