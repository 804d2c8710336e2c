#pragma once
#include <charconv>

#include "base/Record.h"

// Include in the .cpp file of a record that has a std::map with whole numbers as keys. In JSON these keys are texts.
// Keys that are no numbers are skipped.
namespace base::detail {

template <class E>
struct TypeFinder<std::map<int, E>> {
  using Map = std::map<int, E>;
  using Named = std::map<std::string, E>;
  static const FieldType& Find() {
    static const FieldType type{
        .read =
            [](const FieldType&, void* field, JsonReader& json) {
              Named named;
              if (!TypeFor<Named>().read(TypeFor<Named>(), &named, json)) return false;
              Map fresh;
              for (auto& [name, value] : named) {
                int number = 0;
                const char* const end = name.data() + name.size();
                const auto [stop, error] = std::from_chars(name.data(), end, number);
                if (error == std::errc() && stop == end) fresh[number] = std::move(value);
              }
              *static_cast<Map*>(field) = std::move(fresh);
              return true;
            },
        .write =
            [](const FieldType& self, const void* field, JsonWriter& json) {
              WriteMap(json);
              for (const auto& [number, value] : *static_cast<const Map*>(field)) {
                WriteEntry(*self.element, std::to_string(number), &value, json);
              }
            },
        .element = &TypeFor<E>(),
    };
    return type;
  }
};

}  // namespace base::detail
