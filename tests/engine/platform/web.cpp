/*
 * Checks Fetch over real sockets, mostly against small HTTP servers that run beside the test. Get
 * starts a transfer and steps the world until its task is done, while the server's handler looks
 * at the request and answers through its Connection. Refused addresses, broken answers and
 * timeouts have to come back as a WebResponse with an error, so the tests compare status, body and
 * error. The last ones drop transfers that are still running and refuse an unknown certificate.
 */
#include "engine/platform/web.h"

#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "tests/support/http_server.h"

namespace {
using namespace std::chrono_literals;
using Connection = HttpServer::Connection;

class WebTest : public testing::Test {
 protected:
  // Steps until the answer is there.
  WebResponse Get(WebRequest request) {
    auto task = Fetch(std::move(request));
    // Waits for 1000 rounds of 10 ms, about ten seconds. A task that isn't done has no result to
    // take, so an error is returned in its place.
    for (int i = 0; i < 1000 && !task.Done(); ++i) {
      world_.Step();
      std::this_thread::sleep_for(10ms);
    }
    EXPECT_TRUE(task.Done());
    return task.Done() ? task.Result() : WebResponse{.error = "it never ended"};
  }
  Services services_;
  World world_{services_};
};

TEST_F(WebTest, SendsWhatItIsGiven) {
  std::string asked;
  const HttpServer server([&](const Connection& c) {
    // Kept before the answer goes out, so it is there once Get has returned.
    asked = c.request;
    c.Send(HttpServer::Ok("hello", "ETag: \"x1\"\r\nEmpty:\r\n"));
  });
  auto response = Get({.url = server.url + "/page?a=1", .headers = {{"Authorization", "token"}, {"Accept", ""}}});
  EXPECT_TRUE(response.IsOk()) << response.error;
  EXPECT_EQ(response.status, 200);
  EXPECT_EQ(response.body, "hello");
  // The server wrote ETag, so a header must be found whatever the case of its letters.
  EXPECT_EQ(response.headers["etag"], "\"x1\"");
  EXPECT_EQ(response.headers["empty"], "");
  EXPECT_TRUE(asked.starts_with("GET /page?a=1 HTTP/1.1\r\n"));
  EXPECT_NE(asked.find("Authorization: token\r\n"), std::string::npos);

  // The length is given because the text contains a zero byte, where the constructor would
  // otherwise stop. All nine bytes must be sent.
  const std::string body("{\"a\":\0 1}", 9);
  response = Get({.url = server.url, .body = body});
  EXPECT_TRUE(response.IsOk());
  EXPECT_TRUE(asked.starts_with("POST / ") && asked.ends_with("\r\n\r\n" + body)) << asked;
  EXPECT_NE(asked.find("Content-Type: application/json\r\n"), std::string::npos);
  EXPECT_EQ(asked.find("Expect"), std::string::npos) << "a server may refuse an empty one";

  // A body that is given but empty still makes the request a POST.
  Get({.url = server.url, .body = "", .contentType = "text/plain"});
  EXPECT_TRUE(asked.starts_with("POST / "));
  EXPECT_NE(asked.find("Content-Type: text/plain\r\n"), std::string::npos);

  asked.clear();
  // The line break would turn the value into a second header. The request must fail before
  // anything is sent, so asked stays empty.
  EXPECT_FALSE(Get({.url = server.url, .headers = {{"Name", "a\r\nEvil: b"}}}).IsOk());
  EXPECT_EQ(asked, "");
}

TEST_F(WebTest, ABodyIsSentOnce) {
  std::atomic<int> posts = 0;
  std::atomic<bool> isOver = false;
  const HttpServer server([&](const Connection& c) {
    if (c.request.starts_with("POST")) {
      ++posts;
      return c.Send(HttpServer::Ok("taken"));
    }
    // If the POST went out on this connection, it would be taken without an answer, and a client
    // that then tried again would deliver it twice. The count of one shows that this doesn't
    // happen.
    c.Send("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");  // and the connection stays open for the next request,
    // The receive below doesn't block, so the handler can also leave when the test is over. The
    // first byte is enough to recognise a POST.
    std::array<char, 1000> next{};
    while (!isOver && recv(c.socket, next.data(), next.size(), MSG_DONTWAIT) < 0) std::this_thread::sleep_for(10ms);
    if (next[0] == 'P') ++posts;  // which is taken, but not answered
  });
  EXPECT_TRUE(Get({.url = server.url}).IsOk());
  EXPECT_EQ(Get({.url = server.url, .body = "a reward"}).body, "taken");
  EXPECT_EQ(posts, 1);
  isOver = true;
}

TEST_F(WebTest, FailuresAreValues) {
  const HttpServer server([](const Connection& c) {
    // Cuts the path out of the request line: in "GET /cut HTTP/1.1" the next space is at 8, so 8 -
    // 4 = 4 characters from position 4 give "/cut".
    const auto path = c.request.substr(4, c.request.find(' ', 4) - 4);
    // A path that matches nothing, such as /closed, gets no answer at all.
    if (path == "/missing") c.Send("HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone");
    if (path == "/cut") c.Send("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
    if (path == "/nonsense") c.Send("\x01\x02 what?\r\n\r\n");
    if (path == "/file") c.Send("HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\n\r\n");
    if (path == "/round") c.Send("HTTP/1.1 302 Found\r\nLocation: /round\r\nContent-Length: 0\r\n\r\n");
    if (path == "/moved") c.Send("HTTP/1.1 302 Found\r\nLocation: /here\r\nOld: 1\r\nContent-Length: 0\r\n\r\n");
    if (path == "/here") c.Send(HttpServer::Ok("found"));
    // One byte more than the limit of 1000 that the requests below set.
    if (path == "/large") c.Send(HttpServer::Ok(std::string(1001, 'x')));
    if (path == "/endless") {
      c.Send("HTTP/1.1 200 OK\r\n\r\n");
      // Without a Content-Length the body lasts until the connection closes. The loop ends when
      // the client hangs up; the flag makes send fail then, where a SIGPIPE would end the process.
      while (send(c.socket, "xxxxxxxx", 8, MSG_NOSIGNAL) > 0) {
      }
    }
    if (path == "/slow") c.WaitUntilClosed();
  });
  struct Case {
    std::string url;
    int status;
    bool hasError;
  };
  // A 404 is an answer and no error, yet IsOk is false for it. The status stays known if the
  // failure came after the headers, as with /cut, and is 0 if there was no valid answer. A
  // redirect to a file or in a circle ends as 302 with an error.
  for (const auto& [url, status, hasError] : {Case{server.url + "/missing", 404, false},
                                              {server.url + "/cut", 200, true},
                                              {server.url + "/nonsense", 0, true},
                                              {server.url + "/closed", 0, true},
                                              {server.url + "/file", 302, true},
                                              {server.url + "/round", 302, true},
                                              {server.url + "/large", 200, true},
                                              {server.url + "/endless", 200, true},
                                              {server.url + "/slow", 0, true},
                                              {"http://127.0.0.1:1/", 0, true},
                                              {"http://no.such.name.invalid/", 0, true},
                                              {"file:///etc/passwd", 0, true},
                                              {"no address", 0, true},
                                              {"", 0, true}}) {
    // Only /slow is meant to run into its timeout; the others have 30 seconds, so a slow machine
    // doesn't change their outcome.
    const auto response = Get({.url = url, .timeout = url.ends_with("/slow") ? 0.5 : 30, .sizeLimit = 1000});
    EXPECT_EQ(response.status, status) << url;
    EXPECT_EQ(!response.error.empty(), hasError) << url << ": " << response.error;
    EXPECT_FALSE(response.IsOk()) << url;
    // What arrived before the connection broke is kept, but a body above the limit is dropped
    // altogether.
    EXPECT_EQ(response.body, url.ends_with("/missing") ? "gone" : url.ends_with("/cut") ? "half" : "") << url;
    EXPECT_EQ(response.body.find("root:"), std::string::npos);
  }
  const auto moved = Get({.url = server.url + "/moved"});
  EXPECT_EQ(moved.body, "found");
  EXPECT_FALSE(moved.headers.contains("Old"));
}

TEST_F(WebTest, FilesMayBeLargerThanWhatFitsInMemory) {
  const std::string content(100'000, 'x');
  const HttpServer server([&](const HttpServer::Connection& connection) { connection.Send(HttpServer::Ok(content)); });
  const auto file = Files::DataFolder() / "new/file";
  // The limit of 10 bytes doesn't apply to a body that goes to a file: all 100,000 arrive, and
  // body stays empty. The folder for the file has to be made on the way.
  const auto response = Get({.url = server.url, .sizeLimit = 10, .file = file});
  EXPECT_TRUE(response.IsOk() && response.body.empty()) << response.error;
  EXPECT_EQ(Files::Read(file), content);
  // A path below a regular file can't be created. This too must be reported in the response.
  EXPECT_FALSE(Get({.url = server.url, .file = file / "below a file"}).IsOk());
}

TEST_F(WebTest, ACancelledTransferIsCut) {
  std::atomic<int> open = 0, closed = 0;
  const HttpServer server([&](const Connection& c) {
    ++open;
    c.WaitUntilClosed();
    ++closed;
  });
  {
    // The tasks own their transfers: the end of this scope destroys them, which must close the
    // connections and so release the handlers.
    std::vector<Task<WebResponse>> tasks;
    for (int i = 0; i < 20; ++i) tasks.push_back(Fetch({.url = server.url}));
    // The world isn't stepped here, so the transfers have to start and connect without it.
    for (int i = 0; i < 500 && open < 20; ++i) std::this_thread::sleep_for(10ms);
    EXPECT_EQ(open, 20);  // all at once
    world_.Step();        // which waits for none
    EXPECT_EQ(closed, 0);
  }
  for (int i = 0; i < 500 && closed < 20; ++i) std::this_thread::sleep_for(10ms);
  EXPECT_EQ(closed, 20);
}

// Takes the address by value, because a coroutine keeps its parameters in its own frame and this
// one outlives the expression that starts it.
Task<> WaitForever(std::string url) { co_await Fetch({.url = url}); }
TEST_F(WebTest, TheProgramMayEndMeanwhile) {
  const int silent = socket(AF_INET, SOCK_STREAM, 0);  // open to the end, never accepting
  sockaddr_in address{.sin_family = AF_INET};
  socklen_t size = sizeof address;
  // Listening without a bind makes the system choose a free port, which getsockname then tells.
  // Connections are completed by the kernel, but no answer ever comes.
  ASSERT_EQ(listen(silent, 1), 0);
  getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
  Detach(WaitForever(fmt::format("http://127.0.0.1:{}", ntohs(address.sin_port))));
  std::this_thread::sleep_for(50ms);
  // The transfer is still waiting when the test ends, and the rest of the program has to shut down
  // around it.
  EXPECT_EQ(Tasks::Main().Owned(), 1u);
}

TEST_F(WebTest, CertificatesAreChecked) {
  const auto files = std::filesystem::temp_directory_path() / ("web-" + std::to_string(getpid()));
  // The certificate is signed by itself but names the right address, so a refusal can only come
  // from the missing trust and not from a wrong name.
  const auto make = fmt::format(
      "openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=127.0.0.1 -addext subjectAltName=IP:127.0.0.1 "
      "-keyout {0}.key -out {0}.pem 2>/dev/null",
      files.string());
  if (std::system(make.c_str()) != 0) GTEST_SKIP() << "needs openssl";
  // Port 0 lets the system choose, and the server prints the choice in its ACCEPT line. The time
  // limit and the single connection make sure that it ends, since pclose waits for it.
  const auto serve = fmt::format(
      "timeout 60 openssl s_server -accept 127.0.0.1:0 -naccept 1 -www -key {0}.key -cert {0}.pem 2>/dev/null",
      files.string());
  FILE* server = popen(serve.c_str(), "r");
  int port = 0;
  std::array<char, 200> line{};
  while (!port && fgets(line.data(), line.size(), server)) std::sscanf(line.data(), "ACCEPT 127.0.0.1:%d", &port);
  const auto response = Get({.url = fmt::format("https://127.0.0.1:{}/", port)});
  // No HTTP status may have been read, as the connection has to fail before the request.
  EXPECT_EQ(response.status, 0);
  EXPECT_NE(response.error.find("certificate"), std::string::npos) << response.error;
  pclose(server);
  std::filesystem::remove(files.string() + ".key");
  std::filesystem::remove(files.string() + ".pem");
}
}  // namespace
