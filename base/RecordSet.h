#pragma once
#include <set>

#include "base/Record.h"

// Include in the .cpp file of a record that has a std::set. In JSON the set is a list. Equal sets give equal text.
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
    };  // without `at`: elements of a set have no index
    return type;
  }
};

}  // namespace base::detail
