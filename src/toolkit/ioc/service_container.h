#pragma once
#include <map>
#include <mutex>
#include <typeinfo>

#include "engine/reflect/type_name.h"
#include "toolkit/ioc/service_descriptor.h"

// Who can be asked for services: the container itself, or one of its scopes. A service that was made is a
// shared pointer; whoever holds one keeps it.
class IServiceProvider {
 public:
  virtual ~IServiceProvider() = default;
  virtual std::shared_ptr<void> GetService(std::type_index type) = 0;                // the one bound last, or null
  virtual std::vector<std::shared_ptr<void>> GetServices(std::type_index type) = 0;  // in the order bound

  template <class I>
  std::shared_ptr<I> GetService() {
    return std::static_pointer_cast<I>(GetService(typeid(I)));
  }
  template <class I>
  std::shared_ptr<I> GetRequiredService() {
    if (auto service = GetService<I>()) return service;
    ThrowMissing(typeid(I));
  }
  template <class I>
  std::vector<std::shared_ptr<I>> GetServices() {
    std::vector<std::shared_ptr<I>> all;
    for (const auto& service : GetServices(typeid(I))) all.push_back(std::static_pointer_cast<I>(service));
    return all;
  }
  template <class I>
  std::vector<std::shared_ptr<I>> GetRequiredServices() {
    if (auto services = GetServices<I>(); !services.empty()) return services;
    ThrowMissing(typeid(I));
  }

 private:
  [[noreturn]] static void ThrowMissing(std::type_index type);
};

class IServiceScopeFactory {
 public:
  virtual ~IServiceScopeFactory() = default;
  virtual std::unique_ptr<IServiceProvider> CreateScope() = 0;  // must not outlive the container
};

struct ServiceContainerOptions {
  bool CaptureDisposableTransientServices = false;  // a scope keeps what it made anew each time, until it ends
  bool AllowToInjectDefaults = false;               // a constructor gets null for what nobody provides
  static ServiceContainerOptions& Default();        // of containers made later without options
};

// Makes services on request, with what their constructors need, and keeps them for as long as they were
// registered to live. Any thread may use it.
class ServiceContainer : public IServiceProvider, public IServiceScopeFactory {
 public:
  explicit ServiceContainer(ServiceContainerOptions options = ServiceContainerOptions::Default());
  ~ServiceContainer() override;
  ServiceContainer(const ServiceContainer&) = delete;
  ServiceContainer& operator=(const ServiceContainer&) = delete;

  // A type can be registered once. An exclusive binding shares its abstraction with none. Throws
  // std::logic_error, and then nothing has changed.
  void AddService(ServiceDescriptor descriptor);
  bool RemoveService(const ServiceDescriptor& descriptor);  // made ones stay with their holders
  std::size_t Count() const;                                // with three of its own

  using IServiceProvider::GetService;
  using IServiceProvider::GetServices;
  std::shared_ptr<void> GetService(std::type_index type) override;
  std::vector<std::shared_ptr<void>> GetServices(std::type_index type) override;
  std::unique_ptr<IServiceProvider> CreateScope() override;

 private:
  class Scope;
  struct Entity {
    ServiceDescriptor descriptor;
    const ServiceDescriptor::Constructor* constructor = nullptr;  // chosen when it is first needed
  };
  using EntityPtr = std::shared_ptr<Entity>;
  struct Bound {
    EntityPtr entity;
    ServiceDescriptor::Binding binding;
  };
  using Chain = std::vector<const ServiceDescriptor*>;

  std::vector<Bound> BoundTo(std::type_index type) const;
  std::shared_ptr<void> Resolve(const Bound& bound, Scope& scope);
  std::shared_ptr<void> Make(Entity& entity, Scope& scope);
  const ServiceDescriptor::Constructor& ConstructorOf(Entity& entity, Chain& chain);
  bool CanResolve(const ServiceParameter& parameter, Chain& chain);
  template <class I>
  void AddItself();

  const ServiceContainerOptions options_;
  mutable std::recursive_mutex mutex_;  // of everything registered; taken after a scope's, never before
  std::map<std::type_index, EntityPtr> implementations_;
  std::map<std::type_index, std::vector<Bound>> bindings_;
  std::unique_ptr<Scope> root_;
};
