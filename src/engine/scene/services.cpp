/*
 * Makes each bound service on first request, keeps it for later ones and destroys services in
 * reverse order of creation.
 */
#include "engine/scene/services.h"

Services::~Services() {
  // The bindings hold shares of the instances too; dropping them first leaves the order to made_.
  bindings_.clear();
  while (!made_.empty()) {
    const auto last = std::move(made_.back());
    made_.pop_back();
  }
}

const std::vector<Services::Binding>* Services::BindingsOf(std::type_index type) const {
  const auto found = std::ranges::find(bindings_, type, &decltype(bindings_)::value_type::first);
  return found == bindings_.end() || found->second.empty() ? nullptr : &found->second;
}
void Services::AddBinding(std::type_index type, Binding binding) {
  auto found = std::ranges::find(bindings_, type, &decltype(bindings_)::value_type::first);
  if (found == bindings_.end()) found = bindings_.insert(found, {type, {}});
  found->second.push_back(std::move(binding));
}
void Services::Forget(std::type_index type) {
  std::erase_if(bindings_, [&](const auto& entry) { return entry.first == type; });
}

void* Services::Instance(const Binding& binding) {
  const auto entry = binding.entry;  // making it may bind more
  if (!entry->instance) {
    // If A needs B and B needs A, the second request for A finds it still being made.
    if (entry->making) throw std::logic_error("services need each other in a circle: " + TypeName(entry->type));
    entry->making = true;
    try {
      entry->instance = entry->make(*this);
    } catch (...) {
      entry->making = false;
      throw;
    }
    entry->making = false;
    // Added only once made, so services requested during construction stand earlier and outlive
    // it. Instances given to Set never get here.
    made_.push_back(entry->instance);
  }
  return binding.cast(entry->instance.get());
}
