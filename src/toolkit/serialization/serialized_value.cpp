/*
 * Converts between values whose type is known at run time and plain fields that can be stored. One
 * class picks a field by its type number, the other rebuilds a value from JSON and a type name
 * after reading.
 */
#include "toolkit/serialization/serialized_value.h"

#include "engine/reflect/outside_text.h"

namespace {
template <class Value>  // const or not
auto SlotsOf(Value& v) {
  // The order must match SerializedType from Boolean = 1 to Vector3 = 7, because Value() counts
  // through it.
  return std::tie(v.boolValue, v.intValue, v.floatValue, v.stringValue, v.objectValue, v.vector2Value, v.vector3Value);
}
}  // namespace

SerializedValue::SerializedValue(Any value, std::string name)
    : parameterType(static_cast<SerializedType>(value.index())), parameterName(std::move(name)) {
  if (parameterType == SerializedType::None) throw std::invalid_argument("a serialized value needs a value");
  SetValue(value);
}
SerializedValue::Any SerializedValue::Value() const {
  Any value;
  std::apply(
      [&](const auto&... slot) {
        // The counter rises with each slot, so Float = 3 copies the third one, floatValue. None
        // and types above 7 match no slot and give an empty value.
        int type = 0;
        ((++type == static_cast<int>(parameterType) ? void(value = slot) : void()), ...);
      },
      SlotsOf(*this));
  return value;
}
void SerializedValue::SetValue(const Any& value) {
  if (value.index() != static_cast<std::size_t>(parameterType)) return;
  std::visit(
      [&]<class T>(const T& given) {
        // The slot is chosen by its C++ type, which works because no two slots share one.
        if constexpr (!std::is_same_v<T, std::monostate>) std::get<T&>(SlotsOf(*this)) = given;
      },
      value);
}

void JSONSerializedValue::AfterRead() {
  if (json.empty()) return;
  // Dropping the old value first means that an unknown type leaves Value() returning null, not
  // something outdated.
  value_.reset();
  valueType_ = KnownTypes::Find(type);
  if (!valueType_ || !valueType_->make) return LogWarning("a serialized value is of the unknown type \"{}\"", type);
  JsonSource source{.file = type, .strict = false};
  const auto value = valueType_->make();
  ReadText(json, value.get(), *valueType_, source);
  // Problems are logged but don't discard the value, unlike in SerializedField::ApplyValue.
  for (const auto& problem : source.problems) LogWarning("{}", problem);
  value_ = value;
}
