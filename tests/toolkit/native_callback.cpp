/*
 * Hands C++ functions out as a plain function plus an opaque token and calls them back the way
 * native code would. The token keeps its wrapper alive: by default until the first call, with
 * kStays until Release or a call of the wrong kind. Calls with a null or spent token do nothing,
 * and failures in a handler end up in the log instead of reaching the caller.
 */
#include "toolkit/app/native_callback.h"

#include "engine/log.h"

namespace {
struct Point {
  int a = 0;
  REFLECT(Point, a)
};
constexpr auto kStays = CallbackWrapperOptions::None;
}  // namespace

TEST(NativeCallback, ReachesTheApplicationAsOftenAsAgreed) {
  for (const auto options : {CallbackWrapperOptions::Default, kStays}) {
    const bool isTransient = options != kStays;
    std::string told;
    auto wrapper = std::make_shared<BooleanCallback>([&](bool value) { told += value ? "yes " : "no "; }, options);
    const auto native = wrapper->GetCallback();
    const std::weak_ptr<BooleanCallback> alive = wrapper;
    wrapper.reset();
    EXPECT_FALSE(alive.expired());  // the token keeps it
    native.callback(native.ptr, true);
    native.callback(native.ptr, false);
    native.callback(nullptr, true);
    EXPECT_EQ(told, isTransient ? "yes " : "yes no ");
    // A transient wrapper is gone since its first call, so only the staying one is found and
    // released here. The strong reference ends with this statement; if it lived on, the wrapper
    // couldn't expire below.
    if (const auto kept = alive.lock()) kept->Release();
    native.callback(native.ptr, true);
    EXPECT_EQ(told, isTransient ? "yes " : "yes no ");
    EXPECT_TRUE(alive.expired());
  }
}

TEST(NativeCallback, CarriesEachKindOfValue) {
  std::string told;
  const auto nothing = std::make_shared<VoidCallback>([&] { told += "void "; })->GetCallback();
  const auto number =
      std::make_shared<Int32Callback>([&](int value) { told += std::to_string(value) + " "; })->GetCallback();
  const auto text = std::make_shared<StringCallback>([&](const char* value) { told += value; })->GetCallback();
  const auto json = JsonCallback<Point>([&](const Point& point) { told += std::to_string(point.a); })->GetCallback();
  nothing.callback(nothing.ptr);
  number.callback(number.ptr, -7);
  text.callback(text.ptr, "text ");
  json.callback(json.ptr, R"({"a": 1})");
  EXPECT_EQ(told, "void -7 text 1");
}

TEST(NativeCallback, FailsWithoutHarm) {
  std::vector<std::string> errors;
  const LogListener listener([&](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  });
  const auto failing = std::make_shared<VoidCallback>([] { throw std::runtime_error("no"); })->GetCallback();
  failing.callback(failing.ptr);
  const auto json = JsonCallback<Point>([](const Point&) { FAIL(); })->GetCallback();
  // The text is no complete JSON, so the handler must not run. Together with the exception above
  // this makes the two logged errors.
  json.callback(json.ptr, "{");
  EXPECT_EQ(errors.size(), 2u);

  // Both wrappers stay after ordinary calls, so their release below can only come from the
  // mismatch of kinds.
  const auto text = std::make_shared<StringCallback>([](const char*) { FAIL(); }, kStays);
  const auto number = std::make_shared<Int32Callback>(nullptr, kStays)->GetCallback();
  number.callback(text->ToIntPtr(), 1);                     // another's token is released
  text->GetCallback().callback(number.ptr, "to a number");  // so is this one
  EXPECT_EQ(CallbackWrapper::FromIntPtr<CallbackWrapper>(number.ptr), nullptr);
}

// Two threads call at once: it is found by one of them.
TEST(NativeCallback, ATransientOneFiresOnce) {
  for (int i = 0; i < 200; ++i) {
    std::atomic<int> calls = 0;
    const auto native = std::make_shared<VoidCallback>([&] { ++calls; })->GetCallback();
    {
      // The thread is joined at the closing brace, before calls is read and before the captured
      // locals go. One round would seldom make the two calls overlap, hence the repetition.
      const std::jthread other([&] { native.callback(native.ptr); });
      native.callback(native.ptr);
    }
    EXPECT_EQ(calls, 1);
  }
}
