#pragma once
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeindex>
#include <typeinfo>
#include <vector>

#include "engine/reflect/type_name.h"

// The program's services, found by interface. Installers fill it; plain classes take what they need
// in their constructor, components in Construct. Nobody else reaches into it.
//
//   services.Bind<LocalAds, IAds, IAdsStatus>();           // one instance, made on first request
//   services.Bind<Shop, IShop>([](Services& s) { … });     // made by a function
//   services.Set<IClock>(clock);                           // exists already, owned elsewhere
//   services.Rebind<DailyBats, IBats>();                   // takes the place of the earlier one
//
// An interface bound more than once answers Get with the latest and All with each, in order.
class Services {
 public:
  Services() = default;
  ~Services();  // the last made goes first
  Services(const Services&) = delete;
  Services& operator=(const Services&) = delete;

  // Without a function, the constructor's parameters (up to 8 references) come from here. With no
  // interface named, it is found by its own type.
  template <class T, class... Interfaces>
  void Bind() {
    Bind<T, Interfaces...>(&Services::Make<T>);
  }
  template <class T, class... Interfaces>
  void Bind(std::function<std::unique_ptr<T>(Services&)> make) {
    Add<T, Interfaces...>(std::make_shared<Entry>(
        typeid(T), [make](Services& services) -> std::shared_ptr<void> { return std::shared_ptr<T>(make(services)); }));
  }
  template <class T, class... Interfaces>
  void Rebind() {
    Rebind<T, Interfaces...>(&Services::Make<T>);
  }
  template <class T, class... Interfaces>
  void Rebind(std::function<std::unique_ptr<T>(Services&)> make) {
    if constexpr (sizeof...(Interfaces) == 0) Forget(typeid(T));
    (Forget(typeid(Interfaces)), ...);
    Bind<T, Interfaces...>(std::move(make));
  }
  template <class T, class... Interfaces>
  void Set(T& instance) {
    const auto entry = std::make_shared<Entry>(typeid(T), nullptr);
    entry->instance = std::shared_ptr<void>(std::shared_ptr<void>(), &instance);
    Add<T, Interfaces...>(entry);
  }

  template <class I>
  I& Get() {
    if (I* found = Find<I>()) return *found;
    throw std::logic_error("no service is bound for " + TypeName(typeid(I)));
  }
  template <class I>
  I* Find() {
    const auto* bindings = BindingsOf(typeid(I));
    return bindings ? static_cast<I*>(Instance(bindings->back())) : nullptr;
  }
  template <class I>
  std::vector<I*> All() {
    std::vector<I*> all;
    if (const auto* bindings = BindingsOf(typeid(I)))
      for (const auto& binding : std::vector(*bindings)) all.push_back(static_cast<I*>(Instance(binding)));
    return all;
  }

 private:
  struct Entry {
    std::type_index type;
    std::function<std::shared_ptr<void>(Services&)> make;
    std::shared_ptr<void> instance;
    bool making = false;
    Entry(std::type_index t, std::function<std::shared_ptr<void>(Services&)> m) : type(t), make(std::move(m)) {}
  };
  struct Binding {
    std::shared_ptr<Entry> entry;
    void* (*cast)(void*);  // from the made class to the interface
  };

  struct Argument {  // becomes whatever reference a constructor asks for
    Services& services;
    template <class I>
    operator I&() const {
      return services.Get<std::remove_const_t<I>>();
    }
  };
  template <class T, std::size_t... I>
  static constexpr bool Takes(std::index_sequence<I...>) {
    return std::is_constructible_v<T, std::enable_if_t<(I >= 0), Argument>...>;
  }
  template <class T, std::size_t Count = 8>
  static std::unique_ptr<T> Make(Services& services) {
    if constexpr (Count == 0 || std::is_aggregate_v<T>) {  // an aggregate would take services for its fields
      static_assert(std::is_default_constructible_v<T>, "its constructor takes more than references to services");
      return std::make_unique<T>();
    } else if constexpr (Count > 1 && Takes<T>(std::make_index_sequence<Count>())) {
      return [&]<std::size_t... I>(std::index_sequence<I...>) {
        return std::make_unique<T>(((void)I, Argument{services})...);
      }(std::make_index_sequence<Count>());
    } else if constexpr (Count == 1 && std::is_constructible_v<T, OneArgument<T>>) {
      return std::make_unique<T>(OneArgument<T>{services});
    } else {
      return Make<T, Count - 1>(services);
    }
  }
  template <class T>
  struct OneArgument {  // like Argument, but never mistaken for a copy of T
    Services& services;
    template <class I>
      requires(!std::is_same_v<std::remove_const_t<I>, T>)
    operator I&() const {
      return services.Get<std::remove_const_t<I>>();
    }
  };

  template <class T, class... Interfaces>
  void Add(const std::shared_ptr<Entry>& entry) {
    const auto add = [&]<class I>(std::type_identity<I>) {
      AddBinding(typeid(I), {entry, [](void* made) -> void* { return static_cast<I*>(static_cast<T*>(made)); }});
    };
    if constexpr (sizeof...(Interfaces) == 0) add(std::type_identity<T>());
    (add(std::type_identity<Interfaces>()), ...);
  }
  void AddBinding(std::type_index type, Binding binding);
  void Forget(std::type_index type);
  const std::vector<Binding>* BindingsOf(std::type_index type) const;
  void* Instance(const Binding& binding);

  std::vector<std::pair<std::type_index, std::vector<Binding>>> bindings_;
  std::vector<std::shared_ptr<void>> made_;  // in order of creation; rebound ones live on for their users
};
