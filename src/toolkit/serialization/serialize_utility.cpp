/*
 * Collects the fields of a reflected object by visiting its type, as names with pointers into that
 * object. Looking up one field, comparing two objects and applying a stored value build on this
 * list. The pointers are valid no longer than the object they point into. Differences come out as
 * JSON texts, which can be applied to another object by field name.
 */
#include "toolkit/serialization/serialize_utility.h"

#include "core/logging/custom_debug.h"

void SerializedField::ApplyValue(void* object, const Type& type) const {
  const auto found = SerializeUtility::GetDeepField(object, type, field);
  if (!found || !found->type->make) return;
  JsonSource source{.file = field, .strict = false};
  // The text is read into a separate value, so a text that fails halfway leaves the object's field
  // untouched.
  const auto value = found->type->make();
  found->type->assign(value.get(), found->value);  // what the text leaves out stays
  ReadText(jsonValue, value.get(), *found->type, source);
  // One reported problem is enough to drop the new value as a whole.
  if (source.problems.empty()) found->type->assign(found->value, value.get());
}

std::vector<SerializeUtility::Field> SerializeUtility::GetDeepFields(void* object, const Type& type,
                                                                     const IsMarked& isMarked) {
  struct Collector : FieldVisitor {
    const IsMarked& isMarked;
    std::vector<SerializeUtility::Field> fields;
    explicit Collector(const IsMarked& marked) : isMarked(marked) {}
    void On(const char* name, void* value, const Type& t, const Marks& marks) override {
      // An empty predicate lets every field through, which is how GetDeepField searches regardless
      // of marks.
      if (!isMarked || isMarked(marks)) fields.push_back({name, value, &t});
    }
  } collector(isMarked);
  type.visit(object, collector);
  return std::move(collector.fields);
}
std::optional<SerializeUtility::Field> SerializeUtility::GetDeepField(void* object, const Type& type,
                                                                      const std::string& name) {
  const auto fields = GetDeepFields(object, type);
  // Searching from the back finds the derived class's field when a base has one of the same name.
  const auto found = std::ranges::find(fields.rbegin(), fields.rend(), name, &Field::name);  // a base's come first
  return found == fields.rend() ? std::nullopt : std::optional(*found);
}
std::map<std::string, SerializeUtility::Field> SerializeUtility::FindFields(void* object, const Type& type,
                                                                            const IsMarked& isMarked) {
  std::map<std::string, Field> found;
  // DiffFields pairs fields by name, so a second field of the same name would make the match
  // ambiguous; emplace reports it by returning false.
  for (const auto& field : GetDeepFields(object, type, isMarked))
    if (!found.emplace(field.name, field).second) throw std::invalid_argument("two fields are called " + field.name);
  return found;
}

std::vector<SerializedField> SerializeUtility::DiffFields(void* first, void* second, const Type& type,
                                                          const IsMarked& isMarked) {
  const auto before = FindFields(first, type, isMarked);
  std::vector<SerializedField> differences;
  for (const auto& [name, value, fieldType] : GetDeepFields(second, type, isMarked)) {
    // Comparing the JSON texts works for any field type, with no need for an equality operator.
    const std::string json = JsonText(value, *fieldType);
    // Both objects are visited with the same type and predicate, so the name is expected in
    // `before`; at() throws if it is missing.
    if (json == JsonText(before.at(name).value, *fieldType)) continue;
    CustomDebug::Log("{} : {}", name, json);
    differences.push_back({name, json});
  }
  return differences;
}
