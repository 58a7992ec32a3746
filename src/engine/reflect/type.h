/*
 * Describes C++ types at run time as tables of function pointers, so that code without templates
 * can read, write and walk values through void pointers. TypeOf hands out one Type per C++ type,
 * filled at first use by MakeType, which picks the kind at compile time and leaves numbers,
 * containers and references to the Describe functions. A struct is walked with visit, which takes
 * a FieldVisitor; lists, maps and optionals are walked with each and refilled with clear and add.
 * Functions that don't belong to a kind stay null, so callers look at kind first.
 */
#pragma once
#include <charconv>
#include <cmath>
#include <cstdint>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/reflect/enum.h"
#include "engine/reflect/reflect.h"
#include "engine/scene/object.h"

class Node;
struct Type;
template <class T>
const Type& TypeOf();
template <class T>
class Asset;

// What a field is, without its C++ type: JSON, remote values and copies are written once.
ENUM(Kind, Bool, Integer, Real, Text, Enum, Struct, List, Map, Optional, Reference, Asset)

class FieldVisitor {
 public:
  virtual ~FieldVisitor() = default;
  // The last place that knows T: from here on the field is an address together with the Type that
  // tells how to use it.
  template <class T>
  void Field(const char* name, T& field, const Marks& marks) {
    On(name, &field, TypeOf<T>(), marks);
  }
  virtual void On(const char* name, void* field, const Type& type, const Marks& marks) = 0;
};

// Each void pointer passed to these functions must point at an object of exactly the described C++
// type, since they cast it back without a check.
struct Type {
  using Each = void(void* context, std::string_view key, void* element);

  Kind kind = Kind::Struct;
  // Set for structs only; other kinds keep the empty text.
  const char* name = "";
  void (*assign)(void* to, const void* from) = nullptr;
  std::shared_ptr<void> (*make)() = nullptr;  // for what can be assigned
  // True for the kinds that hold further values with Types of their own. References and assets
  // count as single values.
  bool IsCompound() const {
    return kind == Kind::Struct || kind == Kind::List || kind == Kind::Map || kind == Kind::Optional;
  }
  // numbers; set answers false when out of range
  double (*getReal)(const void*) = nullptr;
  bool (*setReal)(void*, double) = nullptr;
  // integers and enumerations; set answers false when out of range
  std::int64_t (*getInteger)(const void*) = nullptr;
  bool (*setInteger)(void*, std::int64_t) = nullptr;
  // For enumerations only; plain integers share getInteger and setInteger but leave this null.
  const EnumTable* (*table)() = nullptr;
  // structs; `problem` is the class's own check after reading, empty when all is well
  void (*visit)(void*, FieldVisitor&) = nullptr;
  std::string (*problem)(const void*) = nullptr;
  void (*afterRead)(void*) = nullptr;                   // brings what the class keeps beside its fields up to date
  void (*fromText)(void*, std::string_view) = nullptr;  // a struct that may be written as a text; throws
  std::string (*toText)(const void*) = nullptr;         // one that always is
  // lists, maps, optionals; add answers null when the text is no key
  const Type* (*element)() = nullptr;
  void (*clear)(void*) = nullptr;
  // The pointer is good only until the container changes again: a list may move its elements when
  // the next one is added.
  void* (*add)(void*, std::string_view key) = nullptr;
  void (*each)(void*, void* context, Each*) = nullptr;
  // references; refer points at the node or at its component and answers false when there is none
  bool (*refer)(void*, Node*) = nullptr;
  ObjectId (*referred)(const void*) = nullptr;
  void (*referTo)(void*, Object*) = nullptr;
  // assets; load throws when the file is missing or wrong
  void (*load)(void*, const std::string& path) = nullptr;
  std::string (*path)(const void*) = nullptr;
};

// ---- how a Type is made ----
template <class T, template <class...> class C>
struct IsA : std::false_type {};
// Matches whatever the arguments are, so that std::vector<int> with its unnamed allocator is still
// a std::vector.
template <class... A, template <class...> class C>
struct IsA<C<A...>, C> : std::true_type {};
template <class T>
struct ArgumentOf;
template <class A, template <class> class C>
struct ArgumentOf<C<A>> {
  using type = A;
};

// The whole text as one number, the same whatever language the computer speaks.
template <class N>
std::optional<N> NumberFrom(std::string_view text) {
  // Text that is empty, out of range or followed by anything else gives nullopt: "12a" reads as 12
  // but stops before the "a", so the end check refuses it.
  N number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc{} && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}
// As people write numbers: " +7", "007", "5.".
template <class N>
std::optional<N> WrittenNumber(std::string_view text) {
  // from_chars takes neither blanks in front nor a plus sign, so both go first: " +7" becomes
  // "+7", then "7".
  constexpr auto kBlanks = " \t\n\v\f\r";
  // In a text of blanks only, find_first_not_of gives npos; min turns that into the whole length,
  // and the empty rest is refused by NumberFrom.
  text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
  text.remove_suffix(text.size() - (text.find_last_not_of(kBlanks) + 1));
  // "+-7" keeps its plus and is therefore refused; without it the text would pass as -7.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  return NumberFrom<N>(text);
}
// Reads what KeyText writes; the two must keep the same cases, or a map's keys would not survive
// being written and read again.
template <class K>
std::optional<K> KeyFrom(std::string_view text) {
  if constexpr (std::is_enum_v<K>) {
    return ValueOf<K>(text);
  } else if constexpr (std::is_integral_v<K>) {
    return NumberFrom<K>(text);
  } else {
    return K(text);
  }
}
template <class K>
std::string KeyText(const K& key) {
  if constexpr (std::is_enum_v<K>) {
    return NameOf(key);
  } else if constexpr (std::is_integral_v<K>) {
    return std::to_string(key);
  } else {
    return key;
  }
}
template <class N>
N* FindTarget(Node& node);  // node.h

// The shortest text of a float gives the double that is written: 0.1f as 0.1.
double ShortestDouble(float value);

template <class T>
void DescribeNumber(Type& t) {
  if constexpr (std::is_floating_point_v<T>) {
    t.kind = Kind::Real;
    // A plain cast would turn 0.1f into about 0.10000000149, and those digits would show wherever
    // the number is written.
    t.getReal = [](const void* p) {
      if constexpr (std::is_same_v<T, float>)
        return ShortestDouble(*static_cast<const T*>(p));
      else
        return static_cast<double>(*static_cast<const T*>(p));
    };
    t.setReal = [](void* p, double v) {
      // Written as a negation so that NaN, which fails every comparison, is refused along with
      // infinities. For a float, 1e39 is refused too, as the largest is about 3.4e38.
      if (!(std::abs(v) <= std::numeric_limits<T>::max())) return false;
      *static_cast<T*>(p) = static_cast<T>(v);
      return true;
    };
  } else {
    t.kind = std::is_enum_v<T> ? Kind::Enum : Kind::Integer;
    if constexpr (std::is_enum_v<T>) t.table = [] { return &TableOf(T{}); };
    t.getInteger = [](const void* p) { return static_cast<std::int64_t>(*static_cast<const T*>(p)); };
    t.setInteger = [](void* p, std::int64_t v) {
      // The value must survive the way to T and back: for an 8-bit unsigned T, 300 becomes 44,
      // which differs, so the old value stays and the answer is false.
      if (static_cast<std::int64_t>(static_cast<T>(v)) != v) return false;
      *static_cast<T*>(p) = static_cast<T>(v);
      return true;
    };
  }
}

template <class T>
void DescribeContainer(Type& t) {
  t.clear = [](void* p) { *static_cast<T*>(p) = {}; };
  if constexpr (IsA<T, std::vector>::value) {
    static_assert(!std::is_same_v<T, std::vector<bool>>, "vector<bool> has no elements to point at");
    t.kind = Kind::List;
    // A function instead of a pointer, so that the element's Type is made only when somebody asks
    // for it.
    t.element = [] { return &TypeOf<typename T::value_type>(); };
    // The key means nothing to a list: each call appends one default element.
    t.add = [](void* p, std::string_view) -> void* { return &static_cast<T*>(p)->emplace_back(); };
    t.each = [](void* p, void* c, Type::Each* f) {
      for (auto& e : *static_cast<T*>(p)) f(c, {}, &e);
    };
  } else if constexpr (IsA<T, std::optional>::value) {
    t.kind = Kind::Optional;
    t.element = [] { return &TypeOf<typename T::value_type>(); };
    // An optional holds one value at most, so a second add replaces the first.
    t.add = [](void* p, std::string_view) -> void* { return &static_cast<T*>(p)->emplace(); };
    t.each = [](void* p, void* c, Type::Each* f) {
      if (auto& o = *static_cast<T*>(p)) f(c, {}, &*o);
    };
  } else {
    t.kind = Kind::Map;
    t.element = [] { return &TypeOf<typename T::mapped_type>(); };
    t.add = [](void* p, std::string_view text) -> void* {
      // A key that is already there gives its existing element, not a fresh one; text that can't
      // be read as a key adds nothing.
      const auto key = KeyFrom<typename T::key_type>(text);
      return key ? &(*static_cast<T*>(p))[*key] : nullptr;
    };
    t.each = [](void* p, void* c, Type::Each* f) {
      // The key's text may be a temporary that ends with this call, so f must copy it to keep it.
      for (auto& [k, v] : *static_cast<T*>(p)) f(c, KeyText(k), &v);
    };
  }
}

template <class T>
void DescribeReference(Type& t) {
  using N = typename ArgumentOf<T>::type;
  t.kind = Kind::Reference;
  // A null node empties the reference and counts as success. A node without a fitting target
  // empties it as well, but answers false.
  t.refer = [](void* p, Node* node) {
    *static_cast<T*>(p) = node ? FindTarget<N>(*node) : nullptr;
    return !node || *static_cast<T*>(p);
  };
  t.referred = [](const void* p) { return static_cast<const T*>(p)->Id(); };
  // An object of another class gives null in the cast, so the reference ends up empty without any
  // report.
  t.referTo = [](void* p, Object* o) { *static_cast<T*>(p) = dynamic_cast<N*>(o); };
}

template <class T>
Type MakeType() {
  Type t{};
  if constexpr (std::is_copy_assignable_v<T>)
    t.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  // make_shared<T>() starts numbers at zero, and the shared pointer remembers how to destroy a T
  // although it is handed out as void.
  if constexpr (std::is_copy_assignable_v<T> && std::is_default_constructible_v<T>)
    t.make = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
  // bool comes before the numbers because it is an arithmetic type too and would otherwise become
  // an Integer.
  if constexpr (std::is_same_v<T, bool>) {
    t.kind = Kind::Bool;
  } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
    DescribeNumber<T>(t);
  } else if constexpr (std::is_same_v<T, std::string>) {
    t.kind = Kind::Text;
  } else if constexpr (IsA<T, Ref>::value) {
    DescribeReference<T>(t);
  } else if constexpr (IsA<T, Asset>::value) {
    t.kind = Kind::Asset;
    // An empty path stands for no asset and gives a default T instead of an attempt to load.
    t.load = [](void* p, const std::string& path) { *static_cast<T*>(p) = path.empty() ? T() : T(path); };
    t.path = [](const void* p) { return static_cast<const T*>(p)->Path(); };
  } else if constexpr (IsA<T, std::vector>::value || IsA<T, std::optional>::value || IsA<T, std::map>::value) {
    DescribeContainer<T>(t);
  } else {
    static_assert(Reflection::Has<T>, "this type has no REFLECT line");
    t.kind = Kind::Struct;
    t.name = Reflection::Name<T>;
    t.visit = [](void* p, FieldVisitor& v) { Reflection::Visit(*static_cast<T*>(p), v); };
    // This and the next three hooks are found by the shape of the class's methods. A class without
    // a matching method compiles all the same and leaves the pointer null, so callers must test
    // it.
    if constexpr (requires(T& value) { value.AfterRead(); })
      t.afterRead = [](void* p) { static_cast<T*>(p)->AfterRead(); };
    if constexpr (requires(const T& value) {
                    { value.Problem() } -> std::convertible_to<std::string>;
                  })
      t.problem = [](const void* p) -> std::string { return static_cast<const T*>(p)->Problem(); };
    // FromText must be static and return exactly T; another return type leaves the hook unset.
    if constexpr (requires {
                    { T::FromText(std::string_view()) } -> std::same_as<T>;
                  })
      t.fromText = [](void* p, std::string_view text) { *static_cast<T*>(p) = T::FromText(text); };
    if constexpr (requires(const T& value) {
                    { value.ToText() } -> std::same_as<std::string>;
                  })
      t.toText = [](const void* p) { return static_cast<const T*>(p)->ToText(); };
  }
  return t;
}
template <class T>
const Type& TypeOf() {
  // One object per T for the whole run, so references to it stay valid. The language makes sure
  // that only one thread fills it.
  static const Type type = MakeType<T>();
  return type;
}
