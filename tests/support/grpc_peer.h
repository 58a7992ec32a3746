/*
 * Serves any gRPC method without generated code: a reactor per call reads one raw message, records
 * it with path and headers, and sends back the bytes or status that the test's function chooses.
 * Reactors run on gRPC's threads, so the records and that function are used under one mutex.
 */
#pragma once
#include <grpcpp/generic/async_generic_service.h>
#include <grpcpp/grpcpp.h>

#include <atomic>
#include <functional>
#include <map>
#include <string>
#include <vector>

// A gRPC server on loopback that takes every call, keeps what came over the wire, and answers the bytes
// that a test wants, right or wrong.
class GrpcPeer : private grpc::CallbackGenericService {
 public:
  struct Call {
    std::string path, request;
    std::map<std::string, std::string> headers;
  };
  struct Answer {
    grpc::Status status;
    std::string response;
    bool isSilent = false;  // never answers
  };
  explicit GrpcPeer(std::function<Answer(const Call&)> answer,
                    const std::shared_ptr<grpc::ServerCredentials>& credentials = grpc::InsecureServerCredentials())
      : answer_(std::move(answer)) {
    // gRPC clients obey these variables and would send even loopback calls to a proxy. This holds
    // for the whole process.
    for (const char* proxy : {"http_proxy", "https_proxy", "grpc_proxy"}) unsetenv(proxy);
    int port = 0;
    grpc::ServerBuilder builder;
    // Port 0 lets the system choose; the number is filled in by BuildAndStart, so url is made
    // after it.
    builder.AddListeningPort("127.0.0.1:0", credentials, &port);
    builder.RegisterCallbackGenericService(this);
    server_ = builder.BuildAndStart();
    url = fmt::format("127.0.0.1:{}", port);
  }
  // The deadline has already come, so calls still open, such as silent ones, are cancelled instead
  // of waited for.
  ~GrpcPeer() override { server_->Shutdown(std::chrono::system_clock::now()); }

  std::vector<Call> Calls() const {
    const std::lock_guard lock(mutex_);
    return calls_;
  }
  std::string url;

 private:
  struct Reactor : grpc::ServerGenericBidiReactor {
    Reactor(GrpcPeer& p, grpc::GenericCallbackServerContext& context) : peer(p), call{context.method(), {}, {}} {
      for (const auto& [name, value] : context.client_metadata())
        call.headers.emplace(std::string(name.data(), name.size()), std::string(value.data(), value.size()));
      StartRead(&buffer);
    }
    // Reads a single message, which suits unary calls. A client that closes without sending one
    // gets INTERNAL.
    void OnReadDone(bool isRead) override {
      if (!isRead) return End({grpc::StatusCode::INTERNAL, "no request"});
      grpc::Slice slice;
      if (buffer.DumpToSingleSlice(&slice).ok()) call.request.assign(slice.begin(), slice.end());
      const Answer answer = peer.Take(call);
      // The call stays open until it is cancelled, and OnCancel then finishes it.
      if (answer.isSilent) return;
      if (!answer.status.ok()) return End(answer.status);
      const grpc::Slice response(answer.response);
      // The write goes on after this function returns, so its bytes must live in the member.
      buffer = grpc::ByteBuffer(&response, 1);
      if (!isEnding.exchange(true)) StartWriteAndFinish(&buffer, {}, grpc::Status::OK);
    }
    void OnCancel() override { End(grpc::Status::CANCELLED); }
    void End(const grpc::Status& status) {  // a cancelled call may also be read to its end: once is enough
      if (!isEnding.exchange(true)) Finish(status);
    }
    // The last callback of a call: the reactor, released in CreateReactor, deletes itself here.
    void OnDone() override { const std::unique_ptr<Reactor> end(this); }
    GrpcPeer& peer;
    Call call;
    grpc::ByteBuffer buffer;
    std::atomic<bool> isEnding = false;
  };
  grpc::ServerGenericBidiReactor* CreateReactor(grpc::GenericCallbackServerContext* context) override {
    return std::make_unique<Reactor>(*this, *context).release();
  }
  Answer Take(const Call& call) {
    const std::lock_guard lock(mutex_);
    calls_.push_back(call);
    // Still under the lock, so answer_ sees one call at a time and must not use Calls().
    return answer_(call);
  }

  std::function<Answer(const Call&)> answer_;
  mutable std::mutex mutex_;
  std::vector<Call> calls_;
  std::unique_ptr<grpc::Server> server_;
};
