#pragma once
#include <memory>
#include <vector>

// Lets everything go that it holds, in one call and in the order in which it came.
class CompositeDisposable {
 public:
  using Item = std::shared_ptr<void>;
  CompositeDisposable() = default;
  ~CompositeDisposable() { Dispose(); }
  CompositeDisposable(const CompositeDisposable&) = delete;
  CompositeDisposable& operator=(const CompositeDisposable&) = delete;

  // All but Dispose throw std::logic_error afterwards.
  void Add(Item item) {
    if (item) Held().push_back(std::move(item));
  }
  bool Remove(const Item& item) {  // lets only this one go
    auto& held = Held();
    const auto found = std::ranges::find(held, item);
    if (found == held.end()) return false;
    held.erase(found);
    return true;
  }
  bool Contains(const Item& item) { return std::ranges::find(Held(), item) != Held().end(); }
  std::size_t Count() { return Held().size(); }
  void Dispose() {
    isDisposed_ = true;
    for (Item& item : std::exchange(items_, {})) item.reset();
  }

 private:
  std::vector<Item>& Held() {
    if (isDisposed_) throw std::logic_error("CompositeDisposable is disposed");
    return items_;
  }
  std::vector<Item> items_;
  bool isDisposed_ = false;
};
