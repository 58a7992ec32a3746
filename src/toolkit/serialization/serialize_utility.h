#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/reflect/json.h"

// Looks at the fields of any reflected object, those of its bases too, and at the marks they carry.

// A field's name and value, to be set in any object that has such a field.
struct SerializedField {
  std::string field, jsonValue;
  REFLECT(SerializedField, field, jsonValue)

  void ApplyValue(void* object, const Type& type) const;  // what isn't there or doesn't fit stays as it is
  template <class T>
  void ApplyValue(T& object) const {
    ApplyValue(&object, TypeOf<T>());
  }
};

namespace SerializeUtility {
struct Field {
  std::string name;
  void* value;
  const Type* type;
};
using IsMarked = std::function<bool(const Marks&)>;

std::vector<Field> GetDeepFields(void* object, const Type& type, const IsMarked& isMarked = {});
std::optional<Field> GetDeepField(void* object, const Type& type, const std::string& name);
std::map<std::string, Field> FindFields(void* object, const Type& type,
                                        const IsMarked& isMarked);  // throws on a double

// The marked fields of the second object that differ from the first one's.
std::vector<SerializedField> DiffFields(void* first, void* second, const Type& type, const IsMarked& isMarked);
template <class T>
std::vector<SerializedField> DiffFields(T& first, T& second, const IsMarked& isMarked) {
  return DiffFields(&first, &second, TypeOf<T>(), isMarked);
}
}  // namespace SerializeUtility
