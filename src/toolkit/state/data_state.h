#pragma once
#include <any>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

// Values of any type under dotted paths such as "a.b.c", and those who want to know when one is set. A value keeps
// its type: to ask for another, or to set another, throws std::bad_any_cast and changes nothing.
class DataState {
 public:
  using Callback = std::function<void(const std::any& oldValue, const std::any& newValue)>;
  struct StateListener {
    std::string GroupName, ListenValue;
    Callback UpdateCallback;
  };
  template <class T>  // a literal is kept as a text
  using Kept = std::conditional_t<std::is_convertible_v<T, std::string>, std::string, T>;

  template <class T>
  void Set(const std::string& valueName, T value) {
    std::any old = Get<Kept<T>>(valueName);
    Store(valueName, std::move(old), Kept<T>(std::move(value)));
  }
  template <class T>
  std::optional<T> TryGet(const std::string& valueName) const {
    const std::any* value = Find(valueName);
    return value ? std::optional(std::any_cast<T>(*value)) : std::nullopt;
  }
  template <class T>
  T Get(const std::string& valueName) const {  // or the type's default value
    return TryGet<T>(valueName).value_or(T{});
  }
  void Remove(const std::string& valueName);  // with all below it; nothing when it holds no value itself

  void AddListener(const std::string& valueName, Callback callback);  // to that very path, in the current group
  void RemoveListener(const std::string& valueName);                  // the first one
  std::vector<StateListener> GetListeners(const std::string& valueName) const;
  void Listen(const std::string& groupName) { currentGroup_ = groupName; }
  void Stop(const std::string& groupName);  // removes the group's listeners

 private:
  struct StateLeaf {
    std::map<std::string, std::any> values;
    std::map<std::string, StateLeaf> leaves;  // one may have the name of a value
  };
  const std::any* Find(const std::string& valueName) const;
  void Store(const std::string& valueName, std::any old, std::any value);

  StateLeaf root_;
  std::vector<StateListener> listeners_;
  std::string currentGroup_ = "default";
};
