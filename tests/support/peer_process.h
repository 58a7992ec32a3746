#pragma once
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "tests/support/grpc_peer.h"

// A GrpcPeer in a process of its own, as a real one is: in the test's process its threads would serve the client's
// connection too. Make it before anything speaks gRPC here.
class PeerProcess {
 public:
  explicit PeerProcess(
      const std::function<GrpcPeer::Answer(const GrpcPeer::Call&)>& answer,
      const std::function<std::shared_ptr<grpc::ServerCredentials>()>& credentials = grpc::InsecureServerCredentials) {
    std::array<int, 2> told{};
    EXPECT_EQ(pipe(told.data()), 0);
    child_ = fork();
    if (child_ == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      const GrpcPeer peer(answer, credentials());
      EXPECT_EQ(write(told[1], peer.url.data(), peer.url.size()), std::ssize(peer.url));
      close(told[1]);
      while (true) pause();
    }
    close(told[1]);
    std::array<char, 100> text{};
    for (ssize_t got = 0; (got = read(told[0], text.data(), text.size())) > 0;)
      url.append(text.data(), static_cast<std::size_t>(got));
    close(told[0]);
  }
  ~PeerProcess() {
    kill(child_, SIGKILL);
    waitpid(child_, nullptr, 0);
  }
  PeerProcess(const PeerProcess&) = delete;
  PeerProcess& operator=(const PeerProcess&) = delete;
  std::string url;

 private:
  pid_t child_ = -1;
};
