#pragma once
#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/grpcpp.h>

#include <condition_variable>
#include <typeindex>

#include "backend/profile/client_config_provider.h"
#include "engine/time/waits.h"

using GrpcHeaders = std::vector<std::pair<std::string, std::string>>;

template <class Response>
struct GrpcReply {
  grpc::Status status;
  Response response;
};

// The calls on their way. Ending it ends them: none answers after that.
class OpenGrpcCalls {
 public:
  OpenGrpcCalls() = default;
  OpenGrpcCalls(const OpenGrpcCalls&) = delete;
  OpenGrpcCalls& operator=(const OpenGrpcCalls&) = delete;
  ~OpenGrpcCalls();
  void Add(std::shared_ptr<grpc::ClientContext> call);
  void Remove(const std::shared_ptr<grpc::ClientContext>& call);

 private:
  std::mutex mutex_;
  std::condition_variable changed_;
  std::set<std::shared_ptr<grpc::ClientContext>> calls_;
};

// The one channel to the backend, and the clients that speak over it. It connects by itself with the first
// call. Where no address is configured there is no channel: ask before you call.
//
//   using Service = AppAlertService;
//   const auto reply = co_await provider.Call<Service, ConsumeAppAlert::Response>("ConsumeAppAlert", request);
//   if (reply.status.ok()) …
class GrpcServicesProvider {
 public:
  explicit GrpcServicesProvider(const ClientConfigProvider& provider)
      : GrpcServicesProvider(provider.GetReleaseConfig()) {}
  explicit GrpcServicesProvider(const ClientConfig& clientConfig) : GrpcServicesProvider(CreateChannel(clientConfig)) {}
  explicit GrpcServicesProvider(std::shared_ptr<grpc::Channel> channel) : channel_(std::move(channel)) {}

  const std::shared_ptr<grpc::Channel>& Channel() const { return channel_; }  // null without an address
  static std::shared_ptr<grpc::Channel> CreateChannel(const ClientConfig& clientConfig);
  Task<> ConnectChannel();  // throws when there is no connection within 10 s

  // The one of its type: the Stub of a service, or a GenericStub.
  template <class Client>
  Client& GetServiceClient() {
    auto& client = services_[typeid(Client)];
    if (!client) client = std::make_shared<Client>(channel_);
    return *static_cast<Client*>(client.get());
  }

  // One question, one answer, in the background. Dropping the task cancels it. Header values must be
  // printable ASCII.
  template <class Service, class Response, class Request>
  Task<GrpcReply<Response>> Call(const std::string& method, const Request& request, GrpcHeaders headers = {},
                                 double seconds = 30) {
    return Read<Response>(Exchange(fmt::format("/{}/{}", Service::service_full_name(), method),
                                   request.SerializeAsString(), std::move(headers), seconds));
  }

 private:
  bool DriveConnection(grpc::CompletionQueue& queue) const;  // for a moment; whether there is one
  // The stubs of the services take an answer that they can't read for a good one. Here it fails.
  template <class Response>
  static Task<GrpcReply<Response>> Read(Task<GrpcReply<std::string>> exchange) {
    auto [status, bytes] = co_await exchange;
    GrpcReply<Response> reply{std::move(status), {}};
    if (reply.status.ok() && !reply.response.ParseFromString(bytes))
      reply = {{grpc::StatusCode::INTERNAL, "the answer can't be read"}, {}};
    co_return reply;
  }
  Task<GrpcReply<std::string>> Exchange(std::string path, std::string request, GrpcHeaders headers, double seconds);

  std::shared_ptr<grpc::Channel> channel_;
  std::map<std::type_index, std::shared_ptr<void>> services_;
  OpenGrpcCalls openCalls_;
};
