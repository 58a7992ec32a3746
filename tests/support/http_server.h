/*
 * Listens on a loopback port, reads one request per connection and hands it to the test's
 * function, which writes the reply itself. One thread accepts and starts another for each
 * connection; destruction waits for them all, so clients left in silence must hang up first.
 */
#pragma once
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <thread>
#include <vector>

// A server on loopback that says exactly what a test wants, right or wrong. Each connection gets one
// answer, on a thread of its own.
class HttpServer {
 public:
  struct Connection {
    int socket;
    std::string request;  // head and body as they came
    // If the client has gone, MSG_NOSIGNAL keeps SIGPIPE from ending the test process.
    void Send(const std::string& text) const { send(socket, text.data(), text.size(), MSG_NOSIGNAL); }
    void WaitUntilClosed() const {
      char byte = 0;
      while (recv(socket, &byte, 1, 0) > 0) {
      }
    }
  };
  explicit HttpServer(std::function<void(const Connection&)> answer) : answer_(std::move(answer)) {
    sockaddr_in address{.sin_family = AF_INET};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    EXPECT_EQ(bind(listening_, reinterpret_cast<sockaddr*>(&address), size), 0);
    EXPECT_EQ(listen(listening_, 64), 0);
    // The port was bound as 0, so the one the system chose has to be read back before url is made.
    getsockname(listening_, reinterpret_cast<sockaddr*>(&address), &size);
    url = fmt::format("http://127.0.0.1:{}", ntohs(address.sin_port));
    accepting_ = std::jthread([this] { Accept(); });
  }
  ~HttpServer() {
    // Wakes the blocked accept, which then fails and ends the loop. Closing waits for the join, so
    // the number can't be reused while accept still has it.
    shutdown(listening_, SHUT_RDWR);
    accepting_.join();
    close(listening_);
  }
  HttpServer(const HttpServer&) = delete;
  HttpServer& operator=(const HttpServer&) = delete;

  // Each extra header must bring its own "\r\n", as the blank line follows directly.
  static std::string Ok(const std::string& body, const std::string& headers = {}) {
    return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\nConnection: close\r\n{}\r\n{}", body.size(), headers,
                       body);
  }
  std::string url;

 private:
  void Accept() {
    // Leaving Accept destroys these threads and thereby joins them.
    std::vector<std::jthread> connections;
    for (int socket = 0; (socket = accept(listening_, nullptr, nullptr)) >= 0;)
      connections.emplace_back([this, socket] {
        if (const auto request = ReadRequest(socket); !request.empty()) answer_({socket, request});  // else he hung up
        close(socket);
      });
  }
  static std::string ReadRequest(int socket) {
    std::string request;
    std::array<char, 4096> buffer{};
    std::size_t length = std::string::npos;
    // The length is unknown, and so the largest value, until the head is complete. With the head's
    // end at 100 and a stated 20 it becomes 124.
    while (request.size() < length) {
      const auto got = recv(socket, buffer.data(), buffer.size(), 0);
      if (got <= 0) break;
      request.append(buffer.data(), static_cast<std::size_t>(got));
      const auto end = request.find("\r\n\r\n");
      if (end == std::string::npos) continue;
      const auto stated = request.find("Content-Length: ");
      // An absent header gives npos, which is not below end, so the body counts as empty; so does
      // a match inside the body. 16 skips the header's name, colon and space.
      length = end + 4 + (stated < end ? std::stoul(request.substr(stated + 16)) : 0);
    }
    return request;
  }

  std::function<void(const Connection&)> answer_;
  int listening_ = socket(AF_INET, SOCK_STREAM, 0);
  std::jthread accepting_;
};
