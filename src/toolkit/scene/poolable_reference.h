#pragma once
#include "core/pools/object_pool.h"

// A reference to a component of a pooled node that ends when the node goes back to its pool, also if it has been
// taken again since.
template <class T>
class PoolableReference {
 public:
  PoolableReference() = default;
  explicit PoolableReference(T* component, bool allowNonPoolable = false) { Set(component, allowNonPoolable); }

  void Set(T* component, bool allowNonPoolable = false) {
    object_ = component;
    info_ = component ? component->template Get<PoolableObjectInfo>() : nullptr;
    uses_ = info_ ? info_->Uses() : 0;
    if (!component || info_ || allowNonPoolable) return;
    LogError("Object for PoolableReference must be poolable");
    object_ = {};
  }
  T* Get() {
    if (uses_ > 0 && (!info_ || info_->Uses() != uses_ || info_->IsInPool())) object_ = {};
    return object_.Get();
  }

 private:
  Ref<T> object_;
  Ref<PoolableObjectInfo> info_;
  int uses_ = 0;
};
