/*
 * Checks the HTTP client, the policies wrapped around a request, and the queue that downloads
 * files one after another. The policies are tested with made-up answers and the clock of a stepped
 * world, without a network. The client and the queue talk to small local servers, whose handlers
 * note what they receive. Nothing proceeds by itself: the test has to step the world until a task
 * is done.
 */
#include <list>

#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "tests/support/http_server.h"
#include "toolkit/http/downloading_queue.h"
#include "toolkit/http/http_policies.h"

namespace {
class HttpTest : public testing::Test {
 protected:
  template <class T>
  T Wait(Task<T>& task) {
    // Real answers arrive from outside the world's clock, so each step is followed by a short real
    // pause. After 5000 steps the test gives up instead of hanging.
    for (int i = 0; i < 5000 && !task.Done(); ++i) {
      world_.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (!task.Done()) throw std::runtime_error("no end");
    return task.Result();
  }
  Services services_;
  World world_{services_};
};
// Finishes at once, so the time between sends is the pause of the policy alone.
Task<WebResponse> Answer(int status) { co_return WebResponse{.status = status}; }
}  // namespace

TEST_F(HttpTest, SendsAgainAfterGrowingPauses) {
  // Times follow from the pauses. Incremental waits 1 and then 2 seconds, which gives 0, 1, 3.
  // With maxDelay 1.5 the pauses are 1, 1.5, 1.5 and 1.5, which gives 0, 1, 2.5, 4, 5.5. With
  // maxAttempts 0 there is no limit and sending ends with the 200. An answer of 399 or 0 is not
  // repeated.
  const struct {
    RetryPolicy policy;
    std::vector<int> answers;   // the last one goes on
    std::vector<double> sends;  // seconds
  } kCases[] = {
      {{}, {503}, {0, 1}},
      {{}, {399, 503}, {0}},
      {{}, {0}, {0}},
      {{.delay = 0.5, .maxAttempts = 0}, {500, 500, 500, 200}, {0, 0.5, 1, 1.5}},
      {RetryPolicy::Incremental(), {400}, {0, 1, 3}},
      {{.maxAttempts = 0, .grows = true, .maxDelay = 1.5}, {500, 500, 500, 500, 200}, {0, 1, 2.5, 4, 5.5}},
  };
  for (const auto& [policy, answers, sends] : kCases) {
    std::vector<double> sent;
    const double start = Clock::Main().UnscaledNow();
    auto response = Repeated(
        [&] {
          sent.push_back(Clock::Main().UnscaledNow() - start);
          // The time was pushed just before, so the size is at least 1 and the index can't fall
          // below 0.
          return Answer(answers[std::min(sent.size(), answers.size()) - 1]);
        },
        policy)();
    for (int i = 0; i < 600 && !response.Done(); ++i) world_.Step();
    ASSERT_EQ(sent.size(), sends.size());
    // A send can only happen on a step of the world, hence the tolerance.
    for (std::size_t i = 0; i < sends.size(); ++i) EXPECT_NEAR(sent[i], sends[i], 0.1);
    // In the case with 399 the first answer is final and the 503 is never asked for; in the others
    // the last answer counts.
    EXPECT_EQ(response.Result().status, answers.back() == 503 && sends.size() == 1 ? answers.front() : answers.back());
  }
}

TEST_F(HttpTest, WaitsForAWayToTheInternet) {
  bool isReachable = false;
  auto response = WhenReachable([] { return Answer(200); }, [&] { return isReachable; })();
  for (int i = 0; i < 150; ++i) world_.Step();
  EXPECT_FALSE(response.Done());
  isReachable = true;
  // The way is not noticed at once, but these steps must be enough for noticing it and sending.
  for (int i = 0; i < 62; ++i) world_.Step();
  EXPECT_TRUE(response.Done());
}

TEST(HttpClient, BuildsAddressesThatSayWhatWasMeant) {
  // The slashes at the end are dropped, or /news would follow several of them. A full address in a
  // request replaces this one. In parameters, %25 counts as encoded already and stays, while the
  // lone % of 100% becomes %25.
  const HttpClient client("https://api.example.com///");
  const struct {
    HttpRequest request;
    const char* url;
  } kCases[] = {
      {{.url = "/news"}, "https://api.example.com/news"},
      {{.url = "http://b.example/x"}, "http://b.example/x"},
      {{.url = "/n", .parameters = {{"a", "1"}, {"b", "2"}}}, "https://api.example.com/n?a=1&b=2"},
      {{.url = "/n?x=1", .parameters = {{"a b", "1&c=#2"}, {"p", "50%25"}, {"q", "100%"}}},
       "https://api.example.com/n?x=1&a%20b=1%26c%3D%232&p=50%25&q=100%25"},
  };
  for (const auto& [request, url] : kCases) EXPECT_EQ(client.UrlOf(request), url);
}

TEST_F(HttpTest, TellsSecretsToItsOwnServerOnly) {
  std::mutex mutex;
  std::vector<std::string> heard;
  const auto hear = [&](const HttpServer::Connection& connection) {
    // The servers call this outside the test's own flow, and both write to the same list.
    const std::lock_guard lock(mutex);
    heard.push_back(connection.request);
    connection.Send(HttpServer::Ok("{}", "ETag: \"1\"\r\n"));
  };
  const HttpServer own(hear), foreign(hear);
  HttpClient client(own.url);
  client.headers = {{"Authorization", "secret"}, {"Language", "en"}};
  for (const auto& request :
       {HttpRequest{.url = "/a", .postData = "{\"a\":1}", .headers = {{"Language", "fi"}}},
        HttpRequest{.url = foreign.url + "/b"}, HttpRequest{.url = foreign.url + "/c", .useAuthorization = true}}) {
    // Each answer is awaited before the next request goes out, so heard[i] belongs to request i.
    auto answer = client.Send(request);
    EXPECT_EQ(ETagOf(Wait(answer)), "1");
  }
  const auto has = [&](std::size_t i, const char* text) { return heard[i].find(text) != std::string::npos; };
  EXPECT_TRUE(has(0, "POST /a") && has(0, "application/json") && has(0, "Authorization: secret") &&
              has(0, "Language: fi") && heard[0].ends_with("{\"a\":1}"));
  // The foreign server gets the client's other headers, but the secret only when the request asks
  // for it, as the third one does.
  EXPECT_TRUE(has(1, "GET /b") && !has(1, "secret") && has(1, "Language: en"));
  EXPECT_TRUE(has(2, "Authorization: secret"));
}

TEST_F(HttpTest, OnlyAWholeNewFileTakesThePlaceOfTheOld) {
  std::mutex mutex;
  std::string asked;
  const HttpServer server([&](const HttpServer::Connection& connection) {
    // In "GET /c" the character after the slash has index 5.
    const char path = connection.request[5];
    {
      // The lock ends with this block. Held any longer, it would block other connections while /h
      // waits for its client to go.
      const std::lock_guard lock(mutex);
      asked += path;
    }
    if (path == 'c')
      connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
    else if (path == 'b')
      connection.Send("HTTP/1.1 400 Bad Request\r\nContent-Length: 5\r\nConnection: close\r\n\r\nwrong");
    else if (path == 'h')
      connection.WaitUntilClosed();
    else if (connection.request.find("If-None-Match: W/\"1\"\r\n") != std::string::npos)
      connection.Send("HTTP/1.1 304 Not Modified\r\nETag: W/\"1\"\r\nConnection: close\r\n\r\n");
    else
      connection.Send(HttpServer::Ok("new", "ETag: W/\"1\"\r\n"));
  });
  // /c promises 100 bytes and sends 4, which counts as status 0. For /a the tag decides: the
  // current one gives 304 and leaves the file alone, an older one brings the new content.
  const struct {
    const char* path;
    const char* tag;
    int status;
    const char* newTag;
    const char* file;
  } kCases[] = {{"/c", "", 0, "", "old"},
                {"/b", "", 400, "", "old"},
                {"/a", "W/\"1\"", 304, "W/\"1\"", "old"},
                {"/a", "W/\"0\"", 200, "W/\"1\"", "new"}};
  const auto folder = Files::DataFolder() / "downloads";
  DownloadingQueue queue(std::make_shared<HttpClient>(server.url));
  std::list<Task<DownloadFileResponse>> answers;
  for (std::size_t i = 0; const auto& one : kCases) {
    const auto file = folder / std::to_string(i++);
    Files::WriteAtomically(file, "old");
    // All are queued before the first is awaited, so the order in which the server is asked is the
    // queue's own.
    answers.push_back(queue.Download({.url = one.path, .path = file, .etag = one.tag}));
  }
  for (std::size_t i = 0; const auto& one : kCases) {
    const auto answer = Wait(*std::next(answers.begin(), static_cast<std::ptrdiff_t>(i)));
    EXPECT_EQ(answer.status, one.status) << one.path;
    EXPECT_EQ(answer.etag, one.newTag) << one.path;
    EXPECT_EQ(Files::Read(folder / std::to_string(i++)), one.file) << one.path;
  }
  EXPECT_EQ(asked, "cbbaa");  // in turn, the refused one twice
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), std::ssize(kCases));  // no halves are left

  auto nowhere = queue.Download({.url = "/a"});
  EXPECT_THROW(Wait(nowhere), std::invalid_argument);
  auto hanging = queue.Download({.url = "/h", .path = folder / "h"});
  auto waiting = queue.Download({.url = "/a", .path = folder / "w"});
  // Gives the first download time to reach the server, while the second waits behind it.
  for (int i = 0; i < 20; ++i) world_.Step();
  // Ends the running download and the waiting one alike; the queue can be used again afterwards.
  queue.Stop();
  EXPECT_TRUE(Wait(hanging).isCancelled && Wait(waiting).isCancelled && !queue.InProgress());
  auto next = queue.Download({.url = "/a", .path = folder / "n"});
  EXPECT_EQ(Wait(next).status, 200);
}
