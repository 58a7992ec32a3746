#pragma once
#include "engine/reflect/type.h"

// A reflected member by its name, to be read or changed; null when there is none of that name and type.
template <class Value, class Owner>
Value* FindMember(Owner& object, std::string_view name) {
  struct Finder : FieldVisitor {
    explicit Finder(std::string_view n) : wanted(n) {}
    void On(const char* field, void* value, const Type& type, const Marks&) override {
      if (field == wanted && &type == &TypeOf<Value>()) found = static_cast<Value*>(value);
    }
    std::string_view wanted;
    Value* found = nullptr;
  } finder(name);
  TypeOf<Owner>().visit(&object, finder);
  return finder.found;
}
