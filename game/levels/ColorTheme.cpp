#include "game/levels/ColorTheme.h"

#include <map>

#include "base/Log.h"

namespace game {

static std::map<std::string, const ColorTheme*>& All() {
  static std::map<std::string, const ColorTheme*> all;
  return all;
}

void ColorTheme::Add(const ColorTheme& theme) { All()[theme.name] = &theme; }

const ColorTheme* ColorTheme::Named(const std::string& name) {
  const auto found = All().find(name);
  if (found != All().end()) return found->second;
  LogError("There is no colour theme \"{}\".", name);
  return nullptr;
}

const base::FieldType& FieldTypeOf(const ColorTheme* const*) {
  static const base::FieldType& text = base::detail::TypeFor<std::string>();
  static const base::FieldType type{
      .read =
          [](const base::FieldType&, void* field, base::detail::JsonReader& json) {
            std::string name;
            if (!text.read(text, &name, json)) return false;
            *static_cast<const ColorTheme**>(field) = name.empty() ? nullptr : ColorTheme::Named(name);
            return true;
          },
      .write =
          [](const base::FieldType&, const void* field, base::detail::JsonWriter& json) {
            const ColorTheme* const theme = *static_cast<const ColorTheme* const*>(field);
            const std::string name = theme ? theme->name : "";
            text.write(text, &name, json);
          },
  };
  return type;
}

}  // namespace game
