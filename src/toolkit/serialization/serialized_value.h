#pragma once
#include <memory>
#include <string>
#include <variant>

#include "engine/math/vec3.h"
#include "engine/reflect/enum.h"
#include "engine/reflect/json.h"
#include "engine/scene/node.h"
#include "toolkit/serialization/known_types.h"

// Values of a type that is known only at run time, for settings and scene data.

ENUM(SerializedType, None = 0, Boolean = 1, Integer = 2, Float = 3, String = 4, ObjectReference = 5, Vector2 = 6,
     Vector3 = 7, Vector4 = 8, Rect = 9, AnimationCurve = 10, Bounds = 11, Gradient = 12, Quaternion = 13, Generic = 14)

// A named value of one of a few types, each kept in a field of its own.
class SerializedValue {
 public:
  // In the order of SerializedType.
  using Any = std::variant<std::monostate, bool, int, float, std::string, Ref<Node>, Vec2, Vec3>;

  bool boolValue = false;
  int intValue = 0;
  float floatValue = 0;
  std::string stringValue;
  Ref<Node> objectValue;
  Vec2 vector2Value;
  Vec3 vector3Value;
  SerializedType parameterType = SerializedType::None;
  std::string parameterName;
  REFLECT(SerializedValue, boolValue, intValue, floatValue, stringValue, (objectValue, .optional = true), vector2Value,
          vector3Value, parameterType, parameterName)

  SerializedValue() = default;
  SerializedValue(Any value, std::string name);  // throws for no value
  Any Value() const;
  void SetValue(const Any& value);  // of another type than this one's it is left out
};

// Any reflected value as its JSON and the name of its type. It is whole again once its holder has been read.
class JSONSerializedValue {
 public:
  std::string json, type;
  REFLECT(JSONSerializedValue, json, type)

  template <class T>
  void SetValue(T value) {
    type = KnownTypes::Name<T>();
    json = ToJson(value);
    value_ = std::make_shared<T>(std::move(value));
    valueType_ = &TypeOf<T>();
  }
  template <class T>
  const T* Value() const {  // null when there is none, or one of another type
    return valueType_ == &TypeOf<T>() ? static_cast<const T*>(value_.get()) : nullptr;
  }
  void AfterRead();

 private:
  std::shared_ptr<const void> value_;
  const Type* valueType_ = nullptr;
};
