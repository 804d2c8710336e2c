#pragma once
#include <string>

namespace google::protobuf {
class Struct;
}

// Save data travels as the protocol's structures and is JSON here. All numbers become doubles on the way: whatever
// needs more than 53 bits has to be a text. Only for .cpp files that know the messages.
namespace server {

std::string JsonFromStruct(const google::protobuf::Struct& structure);  // one object
google::protobuf::Struct StructFromJson(const std::string& json);       // an empty one when it is no object

}  // namespace server
