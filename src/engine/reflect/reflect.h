#pragma once
#include <initializer_list>
#include <limits>
#include <string_view>
#include <type_traits>

// One table of fields for a class. Templates, settings, stored records and remote values read it.
//
//   struct JumpSettings {
//     float upDuration = 0.5f;
//     float upOffset = 700;
//     REFLECT(JumpSettings, upDuration, (upOffset, .remote = "jump_offset", .min = 0, .max = 900))
//   };
//
// It stands in the class body. Fields of the nearest reflected base come first, by themselves.

struct Allowed {
  std::string_view text;
  double number = 0;
  Allowed(const char* t) : text(t) {}
  Allowed(double n) : number(n) {}
};

// What may be said about a field beside its name.
struct Marks {
  const char* remote = nullptr;  // key of the remote value that overrides the field
  double min = -std::numeric_limits<double>::infinity();
  double max = std::numeric_limits<double>::infinity();
  std::initializer_list<Allowed> oneOf = {};
  bool optional = false;  // a template may leave this reference or asset out
};

template <class Asking>
std::type_identity<void> ReflectedAs(const void*, std::type_identity<Asking>);

struct Reflection {  // the one friend of reflected classes
  template <class T, class V>
  static void Visit(T& object, V& visitor) {
    object.T::VisitFields(visitor);
  }
  // Asks for the nearest reflected base: the declaration of Self itself does not answer Self.
  template <class Self, class T, class V>
  static void VisitBase(T& object, V& visitor) {
    using Base = typename decltype(ReflectedAs(static_cast<const Self*>(nullptr), std::type_identity<Self>{}))::type;
    if constexpr (!std::is_void_v<Base>) object.Base::VisitFields(visitor);
  }
  template <class T>
  static constexpr bool Own = std::is_same_v<typename T::ReflectedSelf, T>;
  template <class T>
  static constexpr bool Has = requires { T::ReflectedName; };
  template <class T>
  static constexpr const char* Name = T::ReflectedName;
};

// A template, so that a header may hold Ref<T> to a class it only forward declares.
#define REFLECT(Self, ...)                                                              \
  friend ::Reflection;                                                                  \
  template <class Asking>                                                               \
    requires(!std::is_same_v<Asking, Self>)                                             \
  friend std::type_identity<Self> ReflectedAs(const Self*, std::type_identity<Asking>); \
  using ReflectedSelf = Self;                                                           \
  [[maybe_unused]] static constexpr const char* ReflectedName = #Self;                  \
  template <class Visitor_>                                                             \
  void VisitFields([[maybe_unused]] Visitor_& visitor_) {                               \
    ::Reflection::VisitBase<Self>(*this, visitor_);                                     \
    RFL_EACH(RFL_FIELD, __VA_ARGS__)                                                    \
  }

// ---- the preprocessor's part: RFL_EACH(m, a, b, …) applies m to each of up to 256 arguments ----
#define RFL_E(...) RFL_E3(RFL_E3(RFL_E3(RFL_E3(__VA_ARGS__))))
#define RFL_E3(...) RFL_E2(RFL_E2(RFL_E2(RFL_E2(__VA_ARGS__))))
#define RFL_E2(...) RFL_E1(RFL_E1(RFL_E1(RFL_E1(__VA_ARGS__))))
#define RFL_E1(...) RFL_E0(RFL_E0(RFL_E0(RFL_E0(__VA_ARGS__))))
#define RFL_E0(...) __VA_ARGS__
#define RFL_EACH(m, ...) __VA_OPT__(RFL_E(RFL_STEP(m, __VA_ARGS__)))
#define RFL_STEP(m, x, ...) m(x) __VA_OPT__(RFL_AGAIN RFL_PAREN(m, __VA_ARGS__))
#define RFL_AGAIN() RFL_STEP
#define RFL_PAREN ()
#define RFL_CAT(a, b) RFL_CAT_(a, b)
#define RFL_CAT_(a, b) a##b
#define RFL_SECOND(a, b, ...) b
#define RFL_SECOND_(...) RFL_SECOND(__VA_ARGS__)
#define RFL_PROBE(...) ~, MARKED
#define RFL_KIND(x) RFL_SECOND_(RFL_PROBE x, PLAIN, )
#define RFL_FIELD(x) RFL_CAT(RFL_FIELD_, RFL_KIND(x))(x)
#define RFL_FIELD_PLAIN(x) visitor_.Field(#x, x, {});
#define RFL_FIELD_MARKED(x) RFL_FIELD_WITH x
#define RFL_FIELD_WITH(x, ...) visitor_.Field(#x, x, {__VA_ARGS__});
