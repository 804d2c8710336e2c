#include "server/storage/SyncedStorageSerializer.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "base/Time.h"
#include "server/storage/StorageDates.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
using Json = nlohmann::ordered_json;
using base::FieldType;

namespace {
constexpr const char *sequenceName = "sequence", *installationName = "_installationId", *ancestorName = "_ancestorHash",
                     *ancestorSequenceName = "_ancestorSequence", *ancestorOverrideName = "_ancestorOverrideHash";

Json Parse(const std::string& text) {
  Json json = Json::parse(text, nullptr, false);
  if (!json.is_object()) throw base::InvalidData("The text is no JSON object.");
  return json;
}

// ---- conversion of values written by other clients and earlier builds ----

template <class T>
bool Is(const FieldType& type) {
  return type.read == base::FieldTypeOf(static_cast<const T*>(nullptr)).read;
}

bool IsWhole(const FieldType& type) { return Is<int>(type) || Is<std::int64_t>(type); }
bool IsReal(const FieldType& type) { return Is<float>(type) || Is<double>(type); }

void Adapt(const FieldType& type, Json& value);

// The value that null stands for, regardless of a new object's value. Null for a record, which then gets its defaults.
Json EmptyValue(const FieldType& type) {
  if (type.isOptional || type.record) return nullptr;
  if (type.element) return type.count ? Json::array() : Json::object();
  if (Is<std::string>(type)) return "";
  if (Is<base::Date>(type)) return "0001-01-01";
  return Is<bool>(type) ? Json(false) : Json(0);
}

// Replaces an unknown enumerator by the one with the lowest value.
void AdaptName(const base::EnumNames& names, Json& value) {
  const auto isMeant = [&value](const base::EnumNames::Entry& entry) {
    return value.is_string() ? base::IsSameInAnyCase(value.get_ref<const std::string&>(), entry.name)
                             : value == entry.value;
  };
  const bool isOne = value.is_string() || value.is_number();
  if (!isOne || std::ranges::any_of(names.entries, isMeant)) return;
  value = std::ranges::min(names.entries, {}, [](const auto& entry) {
            return static_cast<std::uint64_t>(entry.value);
          }).value;
}

void AdaptFields(const base::Record& record, Json& json) {
  if (record.base) AdaptFields(*record.base, json);
  for (const base::FieldInfo& field : record.fields) {
    const auto found = json.find(field.name);
    if (found == json.end()) continue;
    const FieldType& type = field.type();
    if (found->is_null()) *found = EmptyValue(type);
    if (found->is_null() && !type.isOptional) {
      json.erase(found);
    } else if (!found->is_null()) {
      Adapt(type, *found);
    }
  }
}

void AdaptWholeNumber(Json& value) {
  // The server stores doubles, which round the largest integer up.
  if (value.is_number_float() && value == 0x1p63) value = std::numeric_limits<std::int64_t>::max();
  if (!value.is_string()) return;
  if (const auto number = base::ParseWhole(value.get_ref<const std::string&>())) value = *number;
}

// Removes nulls, which stand for NaN and infinity.
void DropNulls(Json& map) {
  for (auto one = map.begin(); one != map.end();) one = one->is_null() ? map.erase(one) : std::next(one);
}

// Whether the value is a blank text in place of a date or a name.
bool IsBlankText(const FieldType& type, const Json& value) {
  const bool canBe = Is<base::Date>(type) || type.names;
  return canBe && value.is_string() && base::IsBlank(value.get_ref<const std::string&>());
}

bool IsDate(const std::string& text) {
  try {
    base::Date::Parse(text);
    return true;
  } catch (const std::invalid_argument&) {
    return false;
  }
}

// Leaves an invalid date unchanged, so that the error can name it.
void AdaptDate(Json& value) {
  const std::string readable = ReadableDate(value.get_ref<const std::string&>());
  if (IsDate(readable)) value = readable;
}

void Adapt(const FieldType& type, Json& value) {
  if (type.isOptional) {
    if (IsBlankText(*type.element, value)) return void(value = nullptr);
    return Adapt(*type.element, value);
  }
  if (type.names) return AdaptName(*type.names, value);
  if (type.record && value.is_object()) return AdaptFields(*type.record, value);
  if (type.element && value.is_structured()) {
    if (value.is_object() && (type.element->record || IsReal(*type.element))) DropNulls(value);
    for (Json& one : value) Adapt(*type.element, one);
  }
  if (IsWhole(type)) AdaptWholeNumber(value);
  if (IsBlankText(type, value)) value = EmptyValue(type);
  if (Is<base::Date>(type) && value.is_string()) AdaptDate(value);
}

// Adds the entries that a new object has in its maps and sets to the saved ones, since a newer build may have added
// them.
void KeepNewEntries(const base::Record& record, void* fresh, Json& json) {
  if (record.base) KeepNewEntries(*record.base, record.toBase(fresh), json);
  for (const base::FieldInfo& field : record.fields) {
    const auto saved = json.find(field.name);
    if (saved == json.end() || !saved->is_structured()) continue;
    const FieldType& type = field.type();
    if (type.record) KeepNewEntries(*type.record, field.in(fresh), *saved);
    if (!type.element || type.at || type.isOptional) continue;  // lists are taken as saved
    Json entries = Json::parse(base::detail::WriteValue(type, field.in(fresh)));
    if (entries.empty() || entries.type() != saved->type()) continue;
    if (entries.is_object()) entries.update(*saved);
    if (entries.is_array()) entries.insert(entries.end(), saved->begin(), saved->end());
    *saved = std::move(entries);
  }
}

// ---- errors for unreadable texts ----

const char* KindOf(const Json& value) {
  return value.is_boolean()        ? "Boolean"
         : value.is_string()       ? "String"
         : value.is_array()        ? "StartArray"
         : value.is_object()       ? "StartObject"
         : value.is_number_float() ? "Float"
                                   : "Integer";
}

std::string NumberError(const FieldType& type, const Json& value) {
  if (!value.is_number() && !value.is_string()) {
    return base::Format("Unexpected token type '{}' when parsing number.", KindOf(value));
  }
  const double end = Is<int>(type) ? 0x1p31 : 0x1p63;
  const double number = value.is_number() ? std::nearbyint(value.get<double>()) : end;
  if (number >= -end && number < end) return "";
  const std::string text = value.is_string() ? value.get<std::string>() : value.dump();
  return base::Format("Error converting value '{}' to type '{}'.", text, Is<int>(type) ? "Int32" : "Int64");
}

std::string DateError(const Json& value, const std::string& path) {
  if (!value.is_string())
    return base::Format("Unexpected token {} when parsing DateTime at '{}'.", KindOf(value), path);
  const auto& text = value.get_ref<const std::string&>();
  return IsDate(text) ? "" : base::Format("Could not convert string '{}' to DateTime at '{}'.", text, path);
}

std::string FirstError(const base::Record& record, const Json& json, const std::string& path);

// Returns the first error in an adapted value; empty if only the kind of the value is wrong.
std::string FirstError(const FieldType& type, const Json& value, const std::string& path) {
  if (value.is_null()) return "";
  if (type.isOptional) return FirstError(*type.element, value, path);
  if (type.record) return value.is_object() ? FirstError(*type.record, value, path) : "";
  if (type.names) {
    if (value.is_string() || value.is_number()) return "";
    return base::Format("Unexpected token type '{}' when parsing enum.", KindOf(value));
  }
  if (IsWhole(type)) return NumberError(type, value);
  if (Is<base::Date>(type)) return DateError(value, path);
  if (!type.element || !value.is_structured()) return "";
  for (const auto& [name, one] : value.items()) {
    const std::string place = path + (value.is_array() ? '[' + name + ']' : '.' + name);
    if (std::string error = FirstError(*type.element, one, place); !error.empty()) return error;
  }
  return "";
}

std::string FirstError(const base::Record& record, const Json& json, const std::string& path) {
  std::string error = record.base ? FirstError(*record.base, json, path) : "";
  for (const base::FieldInfo& field : record.fields) {
    const auto found = json.find(field.name);
    if (!error.empty() || found == json.end()) continue;
    error = FirstError(field.type(), *found, path.empty() ? field.name : path + '.' + field.name);
  }
  return error;
}

using Damage = SyncedStorageSerializer::Damage;
StorageObjectRef Read(StorageType type, Json json, Damage damage = Damage::Throws) {
  const StorageObjectRef object = type.Create();
  KeepNewEntries(type.Fields(), type.RecordIn(*object), json);
  AdaptFields(type.Fields(), json);
  bool isWhole = true;
  const std::string text = json.dump(-1, ' ', false, Json::error_handler_t::replace);
  if (!base::detail::Read(type.Fields(), type.RecordIn(*object), text, &isWhole) ||
      (!isWhole && damage == Damage::Throws)) {
    const std::string error = FirstError(type.Fields(), json, "");
    throw base::InvalidData(error.empty() ? type.Name() + " has values of a wrong type." : error);
  }
  return object;
}

// Returns the member with this name, else one that differs only in case, else null.
Json MemberOf(const Json& json, const std::string& name) {
  if (const auto exact = json.find(name); exact != json.end()) return *exact;
  for (const auto& [other, value] : json.items()) {
    if (base::IsSameInAnyCase(other, name)) return value;
  }
  return nullptr;
}

std::string TextIn(const Json& json, const char* name) {
  const Json value = MemberOf(json, name);
  return value.is_string() ? value.get<std::string>() : "";
}

std::int64_t NumberIn(const Json& json, const char* name) {
  const Json value = MemberOf(json, name);
  return value.is_number() ? value.get<std::int64_t>() : 0;
}

void ReadLocalMembers(const Json& json, IStorageObject& object) {
  object.SetSequence(NumberIn(json, sequenceName));
  object.InstallationId = TextIn(json, installationName);
  object.AncestorHash = TextIn(json, ancestorName);
  object.AncestorSequence = NumberIn(json, ancestorSequenceName);
  object.Notes().AncestorOverrideHash = TextIn(json, ancestorOverrideName);
}

std::string WithLocalMembers(const std::string& remote, const IStorageObject& object) {
  std::string local = remote.substr(0, remote.size() - 1);
  const auto add = [&local](const char* name, const std::string& value) {
    if (local.size() > 1) local += ',';
    local += '"' + std::string(name) + "\":" + value;
  };
  const auto text = [](const std::string& value) { return value.empty() ? "null" : base::JsonOf(value); };
  add(sequenceName, std::to_string(object.Sequence()));
  add(installationName, text(object.InstallationId));
  add(ancestorName, text(object.AncestorHash));
  const bool isUsual = object.AncestorSequence == 0 || object.AncestorSequence == object.Sequence() - 1;
  if (!isUsual) add(ancestorSequenceName, std::to_string(object.AncestorSequence));
  if (!object.Notes().AncestorOverrideHash.empty())
    add(ancestorOverrideName, text(object.Notes().AncestorOverrideHash));
  return local + '}';
}
}  // namespace

SyncedStorageSerializer::Forms SyncedStorageSerializer::Serialize(IStorageObject& object) {
  const StorageType type = object.Type();
  const std::lock_guard lock(object.Content());
  Forms forms{.Remote = base::detail::Write(type.Fields(), type.RecordIn(object)), .Sequence = object.Sequence()};
  forms.Local = WithLocalMembers(forms.Remote, object);
  return forms;
}

StorageObjectRef SyncedStorageSerializer::DeserializeLocalSave(StorageType type, const std::string& local,
                                                               Damage damage) {
  const Json json = Parse(local);
  StorageObjectRef object = Read(type, json, damage);
  ReadLocalMembers(json, *object);
  return object;
}

StorageObjectRef SyncedStorageSerializer::Deserialize(StorageType type, const std::string& remote) {
  return remote.empty() ? nullptr : Read(type, Parse(remote));
}

StorageObjectRef SyncedStorageSerializer::DeserializeAndMerge(StorageType type, const std::string& local,
                                                              const std::string& remote) {
  const Json mine = local.empty() ? Json::object() : Parse(local);
  Json merged = mine;
  if (!remote.empty()) merged.update(Parse(remote));
  StorageObjectRef object = Read(type, std::move(merged));
  ReadLocalMembers(mine, *object);
  return object;
}

StorageObjectRef SyncedStorageSerializer::DeserializeAndMerge(IStorageObject& local, const std::string& remote) {
  return DeserializeAndMerge(local.Type(), Serialize(local).Local, remote);
}

void SyncedStorageSerializer::RefreshCachedInstance(IStorageObject& target, IStorageObject& source) {
  const Forms forms = Serialize(source);
  const StorageType type = target.Type();
  Json json = Parse(forms.Local);
  AdaptFields(type.Fields(), json);  // the same conversion as at the next start
  const std::lock_guard lock(target.Content());
  base::detail::Read(type.Fields(), type.RecordIn(target), json.dump());
  ReadLocalMembers(json, target);
}

}  // namespace server
