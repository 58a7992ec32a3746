/*
 * Runs the application host through whole lives and checks what it saves, whom it calls and how it
 * fails. The first part is a small news application: its plug-in registers the services, runs a
 * pipeline of fetch, read and apology, and keeps a trace of what was done, while the stored model
 * carries tag and headline from one run to the next. The later part uses listeners and plug-ins
 * that write to one shared string, from which the tests read the exact order of calls. Since one
 * host at most can be active, each test must let its host go before the next can run.
 */
#include "toolkit/app/app_host.h"

#include "engine/log.h"
#include "engine/platform/app_events.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "tests/support/http_server.h"
#include "toolkit/app/pipeline.h"
#include "toolkit/http/downloading_queue.h"
#include "toolkit/storage/storage_service.h"

// A small application, whole: it shows the headline of the day. Read it as the guide to the host.
namespace {
// What it remembers. Stored when the application pauses.
struct News : DataModelSingleton<News> {
  std::string tag, headline;
  REFLECT(News, tag, headline)
};

// What its tasks share.
struct Edition {
  std::shared_ptr<DownloadingQueue> downloads;
  Files::Path file = Files::CacheFolder() / "news.txt";
  // A trace of the tasks that ran, in their order; the tests compare it literally, separators
  // included.
  std::string done = {};
};
class FetchNews : public IPipelineTask<Edition> {
  Task<PipelineTaskStatus> Execute(PipelineBase&, Edition& edition) override {
    // Sending the stored tag lets the server answer 304 when nothing has changed. The file from
    // the earlier run is then still the right one to read.
    const auto answer =
        co_await edition.downloads->Download({.url = "/news", .path = edition.file, .etag = News::Instance().tag});
    edition.done += fmt::format("fetched {}, ", answer.status);
    // Status 0 means that no answer came. Leaving before the tag is assigned keeps the old tag,
    // which still belongs to the file in the cache.
    if (!answer.status) co_return PipelineTaskStatus::Failed;
    News::Instance().tag = answer.etag;
    co_return PipelineTaskStatus::Succeeded;
  }
};
// Keeps the default run case, so it is passed over once the fetch has failed, and the headline of
// the last good run stays.
class ReadNews : public IPipelineTask<Edition> {
  Task<PipelineTaskStatus> Execute(PipelineBase&, Edition& edition) override {
    News::Instance().headline = Files::Read(edition.file);  // an exception would fail the task too
    edition.done += "read";
    co_return PipelineTaskStatus::Succeeded;
  }
};
class Apologise : public IPipelineTask<Edition> {
  PipelineTaskRunCase RunCase() const override { return PipelineTaskRunCase::OnFailure; }
  Task<PipelineTaskStatus> Execute(PipelineBase& pipeline, Edition& edition) override {
    // OnFailure permits a run after a failure but does not prevent one after success, so the task
    // has to ask. Without this test a good run would end in "readsorry".
    if (pipeline.HasFailedTasks()) edition.done += "sorry";
    co_return PipelineTaskStatus::Succeeded;
  }
};

// A plug-in offers its services first; when all of its layer have done so, it begins its work.
class NewsPlugin : public IAppHostPlugin {
 public:
  explicit NewsPlugin(std::string server) : server_(std::move(server)) {}
  Task<> Configure(AppHost& host) override {
    // The queue is built from an HttpClient, so both are registered here; Run can then ask for the
    // queue alone.
    host.Services().AddService(
        ServiceOf<HttpClient>().Instance(std::make_shared<HttpClient>(server_)).BindTo<HttpClient>());
    host.Services().AddService(ServiceOf<DownloadingQueue>().With<HttpClient>().BindTo<DownloadingQueue>());
    co_return;
  }
  Task<> Run(AppHost& host) override {
    const auto pipeline =
        std::make_shared<Pipeline<Edition>>(Edition{host.Services().GetRequiredService<DownloadingQueue>()});
    pipeline->Add(std::make_shared<FetchNews>()).Add(std::make_shared<ReadNews>()).Add(std::make_shared<Apologise>());
    PipelineExecutor::Main().Add(pipeline);
    // The pipeline moves on as the world steps, so the host's start is not finished until the
    // caller has stepped it far enough. The trace is copied only after that.
    co_await Until([&] { return pipeline->IsCompleted(); });
    done = pipeline->GetContext().done;
  }
  std::string done;

 private:
  std::string server_;
};

class AppHostTest : public testing::Test {
 protected:
  // One life of the application from start to quit, returning the trace of its tasks. The builder
  // is kept to the end because the plug-in, and with it the trace, is fetched from it.
  std::string RunOnce(const std::string& server) {
    auto builder = AppHost::CreateDefault();
    const auto host = builder.AddPlugin(std::make_shared<NewsPlugin>(server)).Build();
    auto run = host->Run();
    // The server answers in real time while the world moves only by steps, so each step is
    // followed by a pause of a millisecond. The limit of 5000 keeps a lost answer from hanging the
    // test.
    for (int i = 0; i < 5000 && !run.Done(); ++i) {
      world_.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // Rethrows what went wrong during the start, if anything did.
    run.Result();
    // Must be read before the quit below, since the model cannot be reached once the host has
    // gone.
    headline_ = News::Instance().headline;
    AppEvents::pauseChanged.Raise(true);  // as the desktop does
    AppEvents::quitting.Raise();
    // The host object is still held here, so it is the quit event and not the destructor that
    // gives up the active place.
    EXPECT_EQ(AppHost::Instance(), nullptr);
    return builder.GetPlugin<NewsPlugin>()->done;
  }
  Services services_;
  World world_{services_};
  std::string headline_;
};
}  // namespace

TEST_F(AppHostTest, AnApplicationLivesThroughBadDays) {
  // The handler is called from the server's side while the test's own thread steps the world, so
  // the list of requests is guarded.
  std::mutex mutex;
  std::vector<std::string> asked;
  std::optional<HttpServer> server([&](const HttpServer::Connection& connection) {
    const std::lock_guard lock(mutex);
    asked.push_back(connection.request);
    // Only the very first request is refused. After that the answer depends on the tag: a request
    // that carries "monday" gets 304 without a body, and one without it gets 200 with the text.
    if (asked.size() == 1)
      connection.Send("HTTP/1.1 503 Busy\r\nContent-Length: 4\r\nConnection: close\r\n\r\nbusy");
    else if (connection.request.find("If-None-Match: \"monday\"\r\n") != std::string::npos)
      connection.Send("HTTP/1.1 304 Not Modified\r\nETag: \"monday\"\r\nConnection: close\r\n\r\n");
    else
      connection.Send(HttpServer::Ok("A penguin flew", "ETag: \"monday\"\r\n"));
  });
  const auto url = server->url;
  const auto record = Files::DataFolder() / "Roaming/News.dat";

  EXPECT_EQ(RunOnce(url), "fetched 200, read");
  // Two requests but one "fetched" in the trace: the download queue repeats a request answered
  // with 503 by itself, and the task sees the final status alone.
  EXPECT_EQ(asked.size(), 2u);  // the server was busy once
  EXPECT_EQ(headline_, "A penguin flew");

  EXPECT_EQ(RunOnce(url), "fetched 304, read");  // the record told the tag, and the file is still there
  EXPECT_EQ(headline_, "A penguin flew");

  // Half a record cannot be read as a whole one. Had the tag been lost with it, the request would
  // go out without "monday" and the answer would be 200, so the 304 below shows that the tag was
  // recovered.
  std::filesystem::resize_file(record, std::filesystem::file_size(record) / 2);
  EXPECT_EQ(RunOnce(url), "fetched 304, read");  // the copy before it did
  EXPECT_TRUE(std::filesystem::exists(record));

  server.reset();
  // With the server gone the fetch ends with status 0, ReadNews is skipped and Apologise runs. The
  // headline still comes from the record.
  EXPECT_EQ(RunOnce(url), "fetched 0, sorry");
  EXPECT_EQ(headline_, "A penguin flew");
}

TEST_F(AppHostTest, WhatChangedIsSavedWhenTheHostJustGoes) {
  // The host is neither paused nor told to quit; it is destroyed at the end of each round. The
  // second round finds "A bear slept", so the destructor alone saves the model.
  for (const char* found : {"", "A bear slept"}) {
    EXPECT_THROW(News::Instance(), std::logic_error);
    EXPECT_THROW(News::Close(), std::logic_error);
    const auto host = AppHost::CreateDefault().Build();
    host->Run().Result();
    EXPECT_EQ(News::Instance().headline, found);
    News::Instance().headline = "A bear slept";
  }
  EXPECT_EQ(AppHost::Instance(), nullptr);
}

TEST_F(AppHostTest, AHostThatHasQuitCanStartAgain) {
  const auto host = AppHost::CreateDefault().Build();
  // Both rounds use the same host object. Quit saves the model and frees the active place, and the
  // next Run loads the model anew.
  for (const char* found : {"", "A walrus sang"}) {
    host->Run().Result();
    EXPECT_EQ(News::Instance().headline, found);
    News::Instance().headline = "A walrus sang";
    host->Quit();
    EXPECT_EQ(AppHost::Instance(), nullptr);
  }
}

TEST_F(AppHostTest, WhatChangesAtTheLastMomentIsSavedToo) {
  for (const char* found : {"", "Good night"}) {
    auto host = AppHost::CreateDefault().Build();
    // The headline changes after the pause has already stored the model, so the second round finds
    // it only if the model is stored again after AppQuit has been raised. The nested Quit must not
    // start a second round of quitting.
    const auto quit = host->AppQuit.Subscribe([&] {
      News::Instance().headline = "Good night";
      AppHost::Running().Quit();  // it does so already
    });
    host->Run().Result();
    EXPECT_EQ(News::Instance().headline, found);
    host->Pause();
    // Resetting by hand destroys the host while the subscription still exists, so the handler
    // hears the quit.
    host.reset();
  }
}

// ---- who hears of what, in which order ----
namespace {
// Shared by the listeners and plug-ins below. A test empties it through Heard, otherwise its text
// would run into the next comparison.
std::string heard;
struct Listener : IAppLifecycleHandler {
  explicit Listener(std::string n, bool f = false) : name(std::move(n)), fails(f) {}
  void OnAppLaunch() override { Hear("+"); }
  void OnAppResume() override { Hear(">"); }
  void OnAppPause() override { Hear("|"); }
  void OnAppQuit() override { Hear("-"); }
  // Writes first and throws afterwards, so a failing listener still leaves its mark. It fails on
  // pause and quit only, which lets the same listener take part in a clean start.
  void Hear(const std::string& what) const {
    heard += what + name + " ";
    if (fails && (what == "|" || what == "-")) throw std::runtime_error(name + " failed");
  }
  std::string name;
  bool fails;
};
// Writes its layer as a number, which shows in the trace both when it is configured and when it is
// run.
struct TestPlugin : IAppHostPlugin {
  explicit TestPlugin(AppHostLayer l) : layer(l) {}
  AppHostLayer Layer() const override { return layer; }
  Task<> Configure(AppHost&) override {
    heard += "configure" + std::to_string(static_cast<int>(layer)) + " ";
    co_return;
  }
  Task<> Run(AppHost&) override {
    heard += "run" + std::to_string(static_cast<int>(layer)) + " ";
    if (fails) throw std::runtime_error("no way");
    co_return;
  }
  AppHostLayer layer;
  bool fails = false;
};
// A builder takes one plug-in of each class, so a second one in the same test needs a class of its
// own, even if it adds nothing else.
struct InnerPlugin : TestPlugin {
  InnerPlugin() : TestPlugin(AppHostLayer::Internal) {}
};
// Returns the trace and empties it, so each comparison covers only what happened since the last
// one.
std::string Heard() { return std::exchange(heard, ""); }
// Turns a thrown exception into its text, and no exception into an empty one, so that both
// outcomes can be compared in a single line.
std::string MessageFrom(const std::function<void()>& work) {
  try {
    work();
  } catch (const std::exception& e) {
    return e.what();
  }
  return "";
}
}  // namespace

TEST_F(AppHostTest, UpFromTheInnermostLayerAndDownToIt) {
  Listener inner("inner"), first("first", true), last("last", true);
  AppHostBuilder builder;
  builder.AddAppLifecycleHandler(last).AddPlugin(std::make_shared<TestPlugin>(AppHostLayer::Application));
  builder.AddPlugin(std::make_shared<InnerPlugin>());
  EXPECT_EQ(MessageFrom([&] { builder.AddPlugin(std::make_shared<InnerPlugin>()); }),
            "Failed to add plugin of type 'InnerPlugin' because it already exists.");
  EXPECT_EQ(builder.GetPlugin<IAppHostPlugin>(), nullptr);  // by its very class only
  const auto host = builder.Build();
  host->Lifecycle().Add(inner, AppHostLayer::Internal, 5);
  host->Lifecycle().Add(first, AppHostLayer::Default, -1);
  // A second Add of the same handler changes nothing: first is heard once, in its old place after
  // inner.
  host->Lifecycle().Add(first, AppHostLayer::Internal);  // there already
  const std::vector<Subscription> events = [&] {
    std::vector<Subscription> all;
    all.push_back(host->AppLaunch.Subscribe([] { heard += "launched "; }));
    all.push_back(host->AppPause.Subscribe([] { heard += "pausing "; }));
    return all;
  }();
  host->Pause();  // nothing runs yet
  host->Run().Result();
  // The inner layer, 100, is configured and run completely before layer 0 is configured. Handlers
  // are launched only after all plug-ins have run, and nobody is resumed until everyone has been
  // launched.
  EXPECT_EQ(Heard(), "configure100 run100 configure0 run0 +inner +first +last launched >inner >first >last ");

  AppHostBuilder second;
  // The refusal must leave the first host untouched, as the rest of the test goes on using it.
  EXPECT_EQ(MessageFrom([&] { second.Build()->Run().Result(); }), "Another application host is already active.");

  const auto paused = MessageFrom([&] { host->Pause(); });
  // Going down reverses the order of going up. An exception does not end the walk: last and first
  // both throw, inner is still called, and the errors are gathered into one in the order they
  // came.
  EXPECT_EQ(Heard(), "pausing |last |first |inner ");  // whatever fails
  EXPECT_TRUE(paused.ends_with("\nlast failed\nfirst failed")) << paused;
  // A pause while already paused is not passed on, so the next trace holds the resume alone.
  host->Pause();
  host->Resume();
  EXPECT_EQ(Heard(), ">inner >first >last ");
  EXPECT_THROW(host->Quit(), AggregateError);
  // Quitting from the resumed state pauses first, so a handler can rely on hearing the pause
  // before the end. The errors are thrown after everyone has been called and the active place is
  // free.
  EXPECT_EQ(Heard(), "pausing |last |first |inner -last -first -inner ");
  EXPECT_EQ(AppHost::Instance(), nullptr);
}

TEST_F(AppHostTest, AFailedStartMakesRoomForTheNext) {
  AppHostBuilder builder;
  const auto plugin = std::make_shared<TestPlugin>(AppHostLayer::Default);
  plugin->fails = true;
  const auto host = builder.AddPlugin(plugin).Build();
  EXPECT_EQ(MessageFrom([&] { host->Run().Result(); }), "no way");
  EXPECT_EQ(AppHost::Instance(), nullptr);
  std::string logged;
  const LogListener listener([&](LogLevel, std::string_view text) { logged += text; });
  // The same host may be tried again after a failed start. This form writes the error to the log,
  // so Result does not throw.
  host->RunAndLogErrors().Result();
  EXPECT_EQ(logged, "no way");
  EXPECT_EQ(AppHost::Instance(), nullptr);

  struct Rude : Listener {
    using Listener::Listener;
    void OnAppResume() override { throw std::runtime_error("no mood"); }
  } rude("rude");
  AppHostBuilder rudeBuilder;
  EXPECT_EQ(MessageFrom([&] { rudeBuilder.AddAppLifecycleHandler(rude).Build()->Run().Result(); }), "no mood");
  // Rude fails at resume, after its launch, so the failed start takes it down again with pause and
  // quit. Only the end of the trace is compared because the failed plug-in has written to it
  // before.
  EXPECT_TRUE(Heard().ends_with("+rude |rude -rude "));  // who was launched hears of the end
  AppHostBuilder().Build()->Run().Result();

  // The builder has already built a host on its container, so the container can no longer be
  // exchanged; a fresh builder still accepts one.
  EXPECT_NE(MessageFrom([&] { builder.SetServiceContainer(std::make_shared<ServiceContainer>()); }), "");  // in use
  EXPECT_EQ(MessageFrom([&] { AppHostBuilder().SetServiceContainer(std::make_shared<ServiceContainer>()); }), "");
}

TEST_F(AppHostTest, GoesWhileItStarts) {
  struct Slow : IAppHostPlugin {
    Task<> Run(AppHost& host) override {
      co_await NextFrame();
      // Reached only if the plug-in goes on after its wait, when the host has been destroyed;
      // getting beyond this call fails the test.
      host.Services();
      ADD_FAILURE() << "there is no host any more";
    }
  };
  std::string logged;
  const LogListener listener([&](LogLevel, std::string_view text) { logged += text; });
  // A null plug-in is passed over and does not break the chain.
  auto host = AppHostBuilder().AddPlugin(std::make_shared<Slow>()).AddPlugin(nullptr).Build();
  Detach(host->RunAndLogErrors());
  // The host counts as running from the moment its start begins, so a second Run is refused while
  // Slow still waits, and the first start goes on undisturbed.
  EXPECT_EQ(MessageFrom([&] { host->Run().Result(); }), "The application host runs already.");
  EXPECT_EQ(AppHost::Instance(), host.get());
  host.reset();
  EXPECT_EQ(AppHost::Instance(), nullptr);
  // The steps give the waiting plug-in its chance to wake. The log must still hold just the one
  // message.
  for (int i = 0; i < 3; ++i) world_.Step();
  EXPECT_EQ(logged, "The application host went before it had started.");
}

TEST_F(AppHostTest, ItsServicesSayGoodByeToTheOthers) {
  struct Notebook {
    std::string text;
  };
  struct Reader {
    // The members are set in the order of their declaration, and notebook is looked up through
    // services, so services must stay declared before it.
    explicit Reader(const std::shared_ptr<AppHost>& host)
        : services(host->Services()), events(host->Events()), notebook(services.GetRequiredService<Notebook>()) {
      events.Subscribe<News>([](const News&) {});
    }
    ~Reader() {
      // While a service is being destroyed it can still reach the others, but no longer itself or
      // the host. The checks run when the host goes at the end of each round.
      EXPECT_EQ(services.GetService<Notebook>(), notebook);
      EXPECT_EQ(services.GetService<Reader>(), nullptr);
      EXPECT_EQ(services.GetService<AppHost>(), nullptr);
    }
    IServiceProvider& services;
    EventScope events;
    std::shared_ptr<Notebook> notebook;
  };
  AppHostBuilder builder;
  // In the second round the builder is a temporary that dies at once, so the host alone must keep
  // the container alive until Reader is gone.
  for (const bool isBuilderGone : {false, true}) {
    auto host = isBuilderGone ? AppHostBuilder().Build() : builder.Build();
    host->Services().AddService(ServiceOf<Notebook>().BindTo<Notebook>());
    host->Services().AddService(ServiceOf<Reader>().With<AppHost>().BindTo<Reader>());
    host->Services().GetRequiredService<Reader>();
  }
  // The builder outlives its host and must not hand out one that no longer exists.
  EXPECT_EQ(builder.Services().GetService<AppHost>(), nullptr);
}

TEST(AppLifecycle, WhoGoesDuringACallIsNotCalledAnyMore) {
  struct Guest : Listener {
    // Registers itself for exactly as long as it lives, so destroying a guest during a walk also
    // removes it during that walk.
    Guest(AppLifecycleDispatcher& d, std::string n) : Listener(std::move(n)), dispatcher(d) { dispatcher.Add(*this); }
    ~Guest() override { dispatcher.Remove(*this); }
    AppLifecycleDispatcher& dispatcher;
  };
  struct Landlord : IAppLifecycleHandler {
    void OnAppLaunch() override {
      guest.reset();
      const Guest passing(dispatcher, "passing");
    }
    // Declared before guest, because a guest removes itself from the dispatcher in its destructor
    // and must therefore go first.
    AppLifecycleDispatcher dispatcher;
    std::unique_ptr<Guest> guest;
  } landlord;
  landlord.dispatcher.Add(landlord);
  landlord.guest = std::make_unique<Guest>(landlord.dispatcher, "guest");
  landlord.dispatcher.Forward(&IAppLifecycleHandler::OnAppLaunch);
  landlord.dispatcher.Forward(&IAppLifecycleHandler::OnAppResume);
  // The guest was registered when the walk began but was destroyed before its turn, and the
  // passing one came and went within a single call. Calling either would touch a dead object.
  EXPECT_EQ(Heard(), "");
  EXPECT_EQ(landlord.dispatcher.Count(), 1u);
}

TEST(AppLifecycle, ChangesWaitForTheEndOfTheWalk) {
  struct Restless : IAppLifecycleHandler {
    AppLifecycleDispatcher& dispatcher;
    IAppLifecycleHandler& other;
    bool throws = false;
    Restless(AppLifecycleDispatcher& d, IAppLifecycleHandler& o) : dispatcher(d), other(o) {}
    void OnAppLaunch() override {
      // Other is added in the middle of a walk and must be called neither by this walk nor by the
      // one nested in it; otherwise "+other" or ">other" would appear in the trace.
      dispatcher.Add(other);
      dispatcher.Remove(*this);
      dispatcher.Forward(&IAppLifecycleHandler::OnAppResume);  // a walk inside a walk
      EXPECT_EQ(dispatcher.Count(), 1u);
      dispatcher.Add(*this);
      if (throws) throw std::runtime_error("enough");
    }
  };
  for (const bool throws : {false, true}) {
    AppLifecycleDispatcher dispatcher;
    Listener other("other");
    Restless restless(dispatcher, other);
    restless.throws = throws;
    dispatcher.Add(restless);
    // With throws set, the exception leaves Forward, yet the changes made during the walk must
    // still take effect: both handlers are found afterwards in either round.
    EXPECT_EQ(MessageFrom([&] { dispatcher.Forward(&IAppLifecycleHandler::OnAppLaunch); }), throws ? "enough" : "");
    EXPECT_EQ(Heard(), "");
    EXPECT_TRUE(dispatcher.Contains(restless) && dispatcher.Contains(other));
    dispatcher.Remove(restless);
    EXPECT_EQ(dispatcher.Count(), 1u);
  }
}
