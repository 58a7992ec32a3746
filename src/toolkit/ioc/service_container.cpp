/*
 * Keeps a register of service descriptors and makes objects from them on request. A request goes
 * from a Scope through BoundTo to Resolve, which picks the scope that keeps the object, and on to
 * Make, which asks its scope for the constructor's arguments and so enters the same path again.
 * ConstructorOf settles beforehand which constructor that is, and Link finds circles in the
 * looking and in the making.
 */
#include "toolkit/ioc/service_container.h"

namespace {
template <class... Args>
[[noreturn]] void Throw(fmt::format_string<Args...> format, Args&&... args) {
  throw std::logic_error(fmt::format(format, std::forward<Args>(args)...));
}
using Chain = std::vector<const ServiceDescriptor*>;
// The whole chain is printed, also what led to the circle: X -> A -> B -> A when X was asked for.
[[noreturn]] void ThrowCircle(const Chain& chain, std::type_index type) {
  std::string text = fmt::format("A circular dependency was detected for the service of type '{}'.\n", TypeName(type));
  for (const auto* one : chain) text += TypeName(one->implementationType) + " ->\n";
  throw std::logic_error(text + TypeName(type));
}

// A service whose dependencies are looked at, or which is being made. Another container's of the same type is another.
class Link {
 public:
  // Throws before it pushes: a Link whose constructor fails gets no destructor call, so nothing
  // would pop the entry.
  Link(Chain& chain, const ServiceDescriptor& service) : chain_(chain) {
    if (std::ranges::find(chain, &service) != chain.end()) ThrowCircle(chain, service.implementationType);
    chain.push_back(&service);
  }
  // Runs on exceptions too; the chain in Make outlives the call and would otherwise report circles
  // that aren't there.
  ~Link() { chain_.pop_back(); }
  Link(const Link&) = delete;
  Link& operator=(const Link&) = delete;

 private:
  Chain& chain_;
};
}  // namespace

void IServiceProvider::ThrowMissing(std::type_index type) {
  Throw("There is no service of type '{}'.", TypeName(type));
}

ServiceContainerOptions& ServiceContainerOptions::Default() {
  static ServiceContainerOptions options;
  return options;
}

// Holds what was made for it. The last made goes first: it may use the others, also to say good-bye.
class ServiceContainer::Scope : public IServiceProvider {
 public:
  explicit Scope(ServiceContainer& container) : container_(container) {}
  // A service leaves made_ and kept_ first and is let go at the end of the round. The loop looks
  // at made_ afresh, because a destructor may ask this scope for a transient that is captured
  // meanwhile.
  ~Scope() override {
    isEnding_ = true;
    while (!made_.empty()) {
      const auto last = std::move(made_.back());
      made_.pop_back();
      std::erase_if(kept_, [&](const auto& entry) { return entry.second == last; });
    }
  }

  std::shared_ptr<void> GetService(std::type_index type) override {
    const auto bound = container_.BoundTo(type);
    return bound.empty() ? nullptr : container_.Resolve(bound.back(), *this);
  }
  std::vector<std::shared_ptr<void>> GetServices(std::type_index type) override {
    std::vector<std::shared_ptr<void>> services;
    for (const auto& bound : container_.BoundTo(type)) services.push_back(container_.Resolve(bound, *this));
    return services;
  }

  std::shared_ptr<void> GetOrMake(Entity& entity) {
    // Held from the search to the storing, so two threads that ask at once get one object. It is
    // recursive because Make comes back here on the same thread for dependencies.
    const std::lock_guard lock(mutex_);
    const auto type = entity.descriptor.implementationType;
    // Comes before the check for the end: a destructor can still get what is kept, but nothing
    // new.
    if (const auto found = kept_.find(type); found != kept_.end()) return found->second;
    if (isEnding_) return nullptr;
    auto service = container_.Make(entity, *this);
    // By now Make has captured the dependencies it created in this scope. They stand earlier in
    // made_ and so are let go later.
    Capture(service);
    return kept_[type] = std::move(service);
  }
  void Capture(const std::shared_ptr<void>& service) {
    const std::lock_guard lock(mutex_);
    made_.push_back(service);
  }

 private:
  ServiceContainer& container_;
  std::recursive_mutex mutex_;
  std::map<std::type_index, std::shared_ptr<void>> kept_;
  std::vector<std::shared_ptr<void>> made_;
  bool isEnding_ = false;
};

ServiceContainer::ServiceContainer(ServiceContainerOptions options)
    : options_(options), root_(std::make_unique<Scope>(*this)) {
  AddItself<IServiceProvider>();
  AddItself<ServiceContainer>();
  AddItself<IServiceScopeFactory>();
}
// Defined here, where Scope is complete. The root scope is the last member and goes first, while
// the registrations and their lock still exist.
ServiceContainer::~ServiceContainer() = default;

template <class I>
void ServiceContainer::AddItself() {
  // This pointer has no owner: it points at the container but neither keeps nor deletes it. As an
  // instance it is the same in all scopes, so a constructor that gets this IServiceProvider has
  // the container, while a factory is handed the scope.
  AddService(ServiceOf<I>().Instance(std::shared_ptr<I>(std::shared_ptr<void>(), this)).template BindTo<I>());
}

// ---- what is registered ----
void ServiceContainer::AddService(ServiceDescriptor descriptor) {
  const auto type = descriptor.implementationType;
  if (descriptor.instance && descriptor.factory)
    Throw("Ambiguous between ImplementationInstance and ImplementationFactory.");
  if (descriptor.instance && descriptor.lifetime != ServiceLifetime::Singleton)
    Throw("A service implementation defined by ImplementationInstance can only be a singleton.");

  const std::lock_guard lock(mutex_);
  if (implementations_.contains(type))
    Throw(
        "Unable to add a new service of type '{}'. The service container already contains a service with the same "
        "type.",
        TypeName(type));
  const auto entity = std::make_shared<Entity>(Entity{std::move(descriptor)});
  // This loop checks and the next one writes, so a refusal at the third binding leaves nothing of
  // the first two.
  for (const auto& binding : entity->descriptor.bindings) {
    const auto found = bindings_.find(binding.type);
    if (found == bindings_.end()) continue;
    // The last one is enough, since an exclusive binding is alone in its list.
    if (Has(found->second.back().binding.options, ServiceBindingOptions::Exclusive))
      Throw(
          "Unable to make a binding between a service of type '{}' and a service abstraction of type '{}' because the "
          "abstraction is already reserved by another service and marked as exclusive.",
          TypeName(type), TypeName(binding.type));
    if (Has(binding.options, ServiceBindingOptions::Exclusive))
      Throw(
          "Unable to make an exclusive binding between a service of type '{}' and a service abstraction of type '{}' "
          "because the abstraction is already reserved by other services.",
          TypeName(type), TypeName(binding.type));
  }
  for (const auto& binding : entity->descriptor.bindings) {
    auto& bound = bindings_[binding.type];
    std::erase_if(bound, [&](const Bound& one) { return one.entity == entity; });  // named twice: the later counts
    bound.push_back({entity, binding});
  }
  implementations_.emplace(type, entity);
}

bool ServiceContainer::RemoveService(const ServiceDescriptor& descriptor) {
  const std::lock_guard lock(mutex_);
  const auto found = implementations_.find(descriptor.implementationType);
  if (found == implementations_.end() || !(found->second->descriptor == descriptor)) return false;
  for (auto& [type, bound] : bindings_)
    std::erase_if(bound, [&](const Bound& one) { return one.entity == found->second; });
  // AddService takes a list that exists for a used abstraction and reads its last entry, so no
  // empty one may stay.
  std::erase_if(bindings_, [](const auto& entry) { return entry.second.empty(); });
  implementations_.erase(found);
  return true;
}

std::size_t ServiceContainer::Count() const {
  const std::lock_guard lock(mutex_);
  return implementations_.size();
}
// The copy lets callers make services without holding mutex_, and keeps the entities alive if a
// service is removed meanwhile.
std::vector<ServiceContainer::Bound> ServiceContainer::BoundTo(std::type_index type) const {
  const std::lock_guard lock(mutex_);
  const auto found = bindings_.find(type);
  return found == bindings_.end() ? std::vector<Bound>() : found->second;
}

// ---- what is made ----
std::shared_ptr<void> ServiceContainer::GetService(std::type_index type) { return root_->GetService(type); }
std::vector<std::shared_ptr<void>> ServiceContainer::GetServices(std::type_index type) {
  return root_->GetServices(type);
}
std::unique_ptr<IServiceProvider> ServiceContainer::CreateScope() { return std::make_unique<Scope>(*this); }

std::shared_ptr<void> ServiceContainer::Resolve(const Bound& bound, Scope& scope) {
  Entity& entity = *bound.entity;
  // The cast has to yield the address of the abstraction's part: GetService<I> casts from void,
  // which can't shift a pointer.
  if (entity.descriptor.instance) return bound.binding.cast(entity.descriptor.instance);
  // A singleton goes to the root scope whoever asks, and takes its dependencies from there: a
  // scoped service that it needs is the root's, not the asking scope's.
  if (entity.descriptor.lifetime != ServiceLifetime::Transient)
    return bound.binding.cast(
        (entity.descriptor.lifetime == ServiceLifetime::Singleton ? *root_ : scope).GetOrMake(entity));
  const auto service = Make(entity, scope);
  if (options_.CaptureDisposableTransientServices) scope.Capture(service);
  return bound.binding.cast(service);
}

std::shared_ptr<void> ServiceContainer::Make(Entity& entity, Scope& scope) {
  // A circle that the constructors don't show: through a factory, or when they get null for the missing.
  thread_local Chain making;
  const Link link(making, entity.descriptor);
  if (entity.descriptor.factory) return (*entity.descriptor.factory)(scope);
  // A chain of its own: this service stands in the other already, which ConstructorOf would take
  // for a circle.
  Chain chain;
  const auto& constructor = ConstructorOf(entity, chain);
  std::vector<ServiceArgument> arguments;
  arguments.reserve(constructor.parameters.size());
  for (const auto& [type, isCollection] : constructor.parameters)
    arguments.push_back(isCollection ? scope.GetServices(type) : ServiceArgument{scope.GetService(type)});
  return constructor.make(arguments);
}

// The one with the most parameters for which there are services.
const ServiceDescriptor::Constructor& ServiceContainer::ConstructorOf(Entity& entity, Chain& chain) {
  const std::lock_guard lock(mutex_);
  // Chosen once; services added or removed later don't change it.
  if (entity.constructor) return *entity.constructor;
  const auto type = entity.descriptor.implementationType;
  std::vector<const ServiceDescriptor::Constructor*> candidates;
  candidates.reserve(entity.descriptor.constructors.size());
  for (const auto& constructor : entity.descriptor.constructors) candidates.push_back(&constructor);
  if (candidates.empty())
    Throw(
        "A suitable constructor for type '{}' could not be located. Ensure the type is concrete and services are "
        "registered for all parameters of a public constructor.",
        TypeName(type));
  // Longest first, so no later candidate has more parameters than the best. Equal ones keep their
  // order.
  std::ranges::stable_sort(candidates, std::greater(), [](const auto* one) { return one->parameters.size(); });

  const Link link(chain, entity.descriptor);
  const ServiceDescriptor::Constructor* best = nullptr;
  for (const auto* candidate : candidates) {
    const auto isKnown = [&](const ServiceParameter& one) { return CanResolve(one, chain); };
    // With defaults allowed nothing is looked up here: the longest comes out best, and circles
    // show up in Make.
    if (!options_.AllowToInjectDefaults && !std::ranges::all_of(candidate->parameters, isKnown)) continue;
    if (!best) {
      best = candidate;
      continue;
    }
    const auto isInBest = [&](const auto& one) {
      return std::ranges::find(best->parameters, one) != best->parameters.end();
    };
    // If all have services, (A, B) beats (A), but (A, B) and (C) are ambiguous. With none for C,
    // that one was skipped above.
    if (std::ranges::all_of(candidate->parameters, isInBest)) continue;
    const auto text = [&](const ServiceDescriptor::Constructor& one) {
      std::string names;
      for (const auto& [parameter, isCollection] : one.parameters)
        names += (names.empty() ? "" : ", ") + TypeName(parameter) + (isCollection ? "[]" : "");
      return TypeName(type, NameStyle::Short) + "(" + names + ")";
    };
    Throw("Unable to activate type '{}'. The following constructors are ambiguous:\n{}\n{}", TypeName(type),
          text(*best), text(*candidate));
  }
  if (!best)
    Throw(
        "No constructor for type '{}' can be instantiated using services from the service container and default "
        "values.",
        TypeName(type));
  return *(entity.constructor = best);
}

// Chooses constructors for what is bound as well, so a gap or a circle further down throws before
// any argument is made; a shorter constructor isn't tried instead. A collection with nothing bound
// counts as unknown.
bool ServiceContainer::CanResolve(const ServiceParameter& parameter, Chain& chain) {
  const auto bound = BoundTo(parameter.type);
  for (const auto& one :
       parameter.isCollection ? std::span(bound) : std::span(bound).last(std::min(bound.size(), 1ul))) {
    const auto& descriptor = one.entity->descriptor;
    if (!descriptor.instance && !descriptor.factory) ConstructorOf(*one.entity, chain);
  }
  return !bound.empty();
}
