#pragma once
#include <cstdint>
#include <stdexcept>
#include <type_traits>

// What a Ref remembers: a slot and the generation it was taken in. Plain data, so a Ref may be
// copied and dropped on any thread; only the main thread may look through it.
struct ObjectId {
  std::uint32_t slot = 0, generation = 0;
  bool operator==(const ObjectId&) const = default;
};

// Anything a Ref can point at.
class Object {
 public:
  Object();
  virtual ~Object() { Die(); }
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  ObjectId Id() const { return id_; }
  bool Alive() const { return IsAlive(id_); }
  static bool IsAlive(ObjectId id);

 protected:
  void Die();  // every Ref to this object is null from here on

 private:
  ObjectId id_;
};

// The way to keep an object that somebody else may destroy: null from that moment on, still equal
// to other references to the same object, never dangling. Using a dead one throws. T may be an
// interface that does not derive from Object.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(U* object) : object_(object) {
    if (!object) return;
    if constexpr (std::is_base_of_v<Object, U>) {
      id_ = object->Id();
    } else {
      id_ = dynamic_cast<const Object&>(*object).Id();
    }
  }
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  Ref(Ref<U> other) : object_(other.object_), id_(other.id_) {}

  T* Get() const { return Object::IsAlive(id_) ? object_ : nullptr; }
  explicit operator bool() const { return Object::IsAlive(id_); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* object = Get()) return *object;
    throw std::logic_error("a reference to a dead or missing object was used");
  }
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return id_ == other.Id();
  }
  bool operator==(const Object* other) const { return id_ == (other ? other->Id() : ObjectId{}); }
  ObjectId Id() const { return id_; }

 private:
  template <class>
  friend class Ref;
  T* object_ = nullptr;
  ObjectId id_;
};
