#pragma once
#include "core/util/errors.h"
#include "engine/reflect/enum.h"

// Who is served earlier when the application comes up, and later when it goes down.
ENUM(AppHostLayer, Application = 0, Default = 0, PreApplication = 10, PostInternal = 90, Internal = 100)

// Hears what happens to the application. It must outlive its place in a dispatcher.
class IAppLifecycleHandler {
 public:
  virtual ~IAppLifecycleHandler() = default;
  virtual void OnAppLaunch() {}
  virtual void OnAppResume() {}
  virtual void OnAppPause() {}
  virtual void OnAppQuit() {}
};

// Its handlers by layer, the highest first, then by ascending order. Who comes while they are called waits for the
// next call; who goes is not called any more.
class AppLifecycleDispatcher {
 public:
  using Call = void (IAppLifecycleHandler::*)();

  // Does nothing for one who is there already.
  void Add(IAppLifecycleHandler& handler, AppHostLayer layer = AppHostLayer::Default, int order = 0);
  void Remove(const IAppLifecycleHandler& handler);
  bool Contains(const IAppLifecycleHandler& handler) const;
  std::size_t Count() const { return places_.size(); }

  void Forward(Call call);                      // the first error ends it
  void Backward(Call call, ErrorList& errors);  // everybody is called

 private:
  struct Place {
    IAppLifecycleHandler* handler;  // null: gone during a call
    AppHostLayer layer;
    int order;
  };
  class Walk;
  void AddNow(const Place& place);

  std::vector<Place> places_, toAdd_;
  int walks_ = 0;
};
