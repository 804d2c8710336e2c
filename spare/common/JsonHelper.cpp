/*
 * Does the file access for the JSON templates; appending rewrites the whole file as old text plus
 * new, and a missing file gets just the new text.
 */
#include "spare/common/JsonHelper.h"

#include <filesystem>

#include "engine/platform/Files.h"

namespace game {

bool JsonHelper::Exists(const std::string& filePath) { return std::filesystem::exists(filePath); }
std::string JsonHelper::Read(const std::string& filePath) { return engine::Files::Read(filePath); }
void JsonHelper::Write(const std::string& filePath, const std::string& text, bool append) {
  engine::Files::Write(filePath, append && Exists(filePath) ? Read(filePath) + text : text);
}

}  // namespace game
