#pragma once
#include <set>

#include "base/Record.h"

// For the .cpp file of a record that has a std::set. In JSON it is a list, whose order does not matter: sets with the
// same values give the same text.
namespace base::detail {

template <class E>
struct TypeFinder<std::set<E>> {
  using Set = std::set<E>;
  using List = std::vector<E>;
  static const FieldType& Find() {
    static const FieldType type{
        .read =
            [](const FieldType&, void* field, JsonReader& json) {
              List list;
              if (!TypeFor<List>().read(TypeFor<List>(), &list, json)) return false;
              *static_cast<Set*>(field) = Set(list.begin(), list.end());
              return true;
            },
        .write =
            [](const FieldType&, const void* field, JsonWriter& json) {
              const Set& set = *static_cast<const Set*>(field);
              const List list(set.begin(), set.end());
              TypeFor<List>().write(TypeFor<List>(), &list, json);
            },
        .element = &TypeFor<E>(),
        .count = [](const void* set) { return static_cast<const Set*>(set)->size(); },
    };  // without `at`: a value in a set has no place of its own
    return type;
  }
};

}  // namespace base::detail
