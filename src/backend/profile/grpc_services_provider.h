#pragma once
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
//   const auto reply = co_await provider.Call<AppAlertService>(&AppAlertService::Stub::async::ConsumeAppAlert,
//   request); if (reply.status.ok()) …
class GrpcServicesProvider {
 public:
  explicit GrpcServicesProvider(const ClientConfigProvider& provider)
      : GrpcServicesProvider(provider.GetReleaseConfig()) {}
  explicit GrpcServicesProvider(const ClientConfig& clientConfig) : GrpcServicesProvider(CreateChannel(clientConfig)) {}
  explicit GrpcServicesProvider(std::shared_ptr<grpc::Channel> channel) : channel_(std::move(channel)) {}

  const std::shared_ptr<grpc::Channel>& Channel() const { return channel_; }  // null without an address
  static std::shared_ptr<grpc::Channel> CreateChannel(const ClientConfig& clientConfig);
  Task<> ConnectChannel();  // throws when there is no connection within 10 s

  template <class Service>
  typename Service::Stub& GetServiceClient() {
    auto& client = services_[typeid(Service)];
    if (!client) client = std::shared_ptr<typename Service::Stub>(Service::NewStub(channel_));
    return *static_cast<typename Service::Stub*>(client.get());
  }

  // One question, one answer, in the background. Dropping the task cancels it. Header values must be
  // printable ASCII.
  template <class Service, class Async, class Request, class Response>
  Task<GrpcReply<Response>> Call(void (Async::*method)(grpc::ClientContext*, const Request*, Response*,
                                                       std::function<void(grpc::Status)>),
                                 Request request, GrpcHeaders headers = {}, double seconds = 30) {
    if (!channel_) co_return {{grpc::StatusCode::UNAVAILABLE, "no backend is configured"}, {}};
    struct State {
      grpc::ClientContext context;
      Request request;
      Response response;
    };
    const auto state = std::make_shared<State>();
    state->request = std::move(request);
    for (const auto& [name, value] : headers) state->context.AddMetadata(name, value);
    state->context.set_deadline(std::chrono::system_clock::now() +
                                std::chrono::milliseconds(std::llround(seconds * 1000)));
    const std::shared_ptr<grpc::ClientContext> context(state, &state->context);
    const std::shared_ptr<void> canceller(nullptr, [context](void*) { context->TryCancel(); });

    const Completion<grpc::Status> answer;
    openCalls_.Add(context);
    const auto onAnswer = [this, context, answer](grpc::Status status) {
      answer.Set(std::move(status));
      openCalls_.Remove(context);
    };
    (GetServiceClient<Service>().async()->*method)(context.get(), &state->request, &state->response, onAnswer);
    auto status = co_await answer;
    co_return {std::move(status), std::move(state->response)};
  }

 private:
  std::shared_ptr<grpc::Channel> channel_;
  std::map<std::type_index, std::shared_ptr<void>> services_;
  OpenGrpcCalls openCalls_;
};
