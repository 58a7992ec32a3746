#pragma once
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/reflect/enum.h"

class IServiceProvider;

ENUM(ServiceLifetime, Singleton = 0, Scoped = 1, Transient = 2)
ENUM_FLAGS(ServiceBindingOptions, None = 0, Exclusive = 1, Default = None)

// What a constructor asks for: one service, or with std::vector<std::shared_ptr<I>> every one bound to I.
struct ServiceParameter {
  std::type_index type;
  bool isCollection = false;
  bool operator==(const ServiceParameter&) const = default;
};
using ServiceArgument = std::vector<std::shared_ptr<void>>;  // of a single service the only one, perhaps null

// Tells a container what makes a service, how long it lives and under which types it can be asked for.
// ServiceOf<T> fills it in.
struct ServiceDescriptor {
  struct Binding {
    std::type_index type;
    ServiceBindingOptions options;
    std::shared_ptr<void> (*cast)(const std::shared_ptr<void>&);  // from the implementation
    bool operator==(const Binding& other) const { return type == other.type && options == other.options; }
  };
  struct Constructor {
    std::vector<ServiceParameter> parameters;
    std::function<std::shared_ptr<void>(const std::vector<ServiceArgument>&)> make;
  };
  using Factory = std::function<std::shared_ptr<void>(IServiceProvider&)>;

  std::type_index implementationType;
  ServiceLifetime lifetime = ServiceLifetime::Singleton;
  std::vector<Binding> bindings = {};
  std::vector<Constructor> constructors = {};
  std::shared_ptr<void> instance = {};
  std::shared_ptr<const Factory> factory = {};

  bool operator==(const ServiceDescriptor& other) const {  // its constructors belong to the type
    return implementationType == other.implementationType && lifetime == other.lifetime && instance == other.instance &&
           factory == other.factory && bindings == other.bindings;
  }
};

//   container.AddService(ServiceOf<Shop>().With<IStore, IClock>().With<IStore>().BindTo<IShop>().AsScoped());
//
// With names the parameters of one constructor, which takes them as shared pointers. Without any, T is made
// by its default constructor.
template <class T>
class ServiceOf {
 public:
  template <class... Parameters>
  ServiceOf& With() {
    descriptor_.constructors.push_back(
        {{DescribeParameter(std::type_identity<Parameters>())...}, [](const std::vector<ServiceArgument>& arguments) {
           return [&]<std::size_t... I>(std::index_sequence<I...>) -> std::shared_ptr<void> {
             return std::make_shared<T>(Take(std::type_identity<Parameters>(), arguments[I])...);
           }(std::index_sequence_for<Parameters...>());
         }});
    return *this;
  }
  ServiceOf& Instance(std::shared_ptr<T> instance) {
    descriptor_.instance = std::move(instance);
    return *this;
  }
  ServiceOf& Factory(std::function<std::shared_ptr<T>(IServiceProvider&)> make) {
    descriptor_.factory = std::make_shared<const ServiceDescriptor::Factory>(std::move(make));
    return *this;
  }
  // A copy of the asset for each one made, so that none changes another's.
  ServiceOf& CopyOf(Asset<T> asset) {
    return Factory([asset](IServiceProvider&) { return std::make_shared<T>(*asset); });
  }
  template <class Abstraction>
  ServiceOf& BindTo(ServiceBindingOptions options = ServiceBindingOptions::Default) {
    static_assert(std::is_convertible_v<T*, Abstraction*>, "the service doesn't implement this");
    descriptor_.bindings.push_back(
        {typeid(Abstraction), options, [](const std::shared_ptr<void>& service) -> std::shared_ptr<void> {
           return std::shared_ptr<Abstraction>(std::static_pointer_cast<T>(service));
         }});
    return *this;
  }
  ServiceOf& AsScoped() { return As(ServiceLifetime::Scoped); }
  ServiceOf& AsTransient() { return As(ServiceLifetime::Transient); }

  operator ServiceDescriptor() const {
    auto descriptor = descriptor_;
    if constexpr (std::is_default_constructible_v<T>)
      if (descriptor.constructors.empty())
        descriptor.constructors.push_back(
            {{}, [](const auto&) -> std::shared_ptr<void> { return std::make_shared<T>(); }});
    return descriptor;
  }

 private:
  ServiceOf& As(ServiceLifetime lifetime) {
    descriptor_.lifetime = lifetime;
    return *this;
  }
  template <class I>
  static ServiceParameter DescribeParameter(std::type_identity<I>) {
    return {typeid(I)};
  }
  template <class I>
  static ServiceParameter DescribeParameter(std::type_identity<std::vector<std::shared_ptr<I>>>) {
    return {typeid(I), true};
  }
  template <class I>
  static std::shared_ptr<I> Take(std::type_identity<I>, const ServiceArgument& services) {
    return std::static_pointer_cast<I>(services.front());
  }
  template <class I>
  static std::vector<std::shared_ptr<I>> Take(std::type_identity<std::vector<std::shared_ptr<I>>>,
                                              const ServiceArgument& services) {
    std::vector<std::shared_ptr<I>> all;
    for (const auto& service : services) all.push_back(std::static_pointer_cast<I>(service));
    return all;
  }

  ServiceDescriptor descriptor_{typeid(T)};
};
