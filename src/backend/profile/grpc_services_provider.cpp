#include "backend/profile/grpc_services_provider.h"

#include <grpcpp/security/credentials.h>

#include "engine/log.h"

namespace {
std::shared_ptr<grpc::ChannelCredentials> Credentials(const ClientConfig& config) {
  // What is sent in the clear must not leave this machine; these refuse any other address.
  if (!config.useSslConnection) return grpc::experimental::LocalCredentials(LOCAL_TCP);
  if (config.certificate.empty()) return grpc::SslCredentials({});
  return grpc::SslCredentials({config.rootCertificate, config.certificateKey, config.certificate});
}
}  // namespace

OpenGrpcCalls::~OpenGrpcCalls() {
  std::unique_lock lock(mutex_);
  const auto calls = calls_;
  lock.unlock();
  for (const auto& call : calls) call->TryCancel();
  lock.lock();
  changed_.wait(lock, [this] { return calls_.empty(); });
}
void OpenGrpcCalls::Add(std::shared_ptr<grpc::ClientContext> call) {
  const std::lock_guard lock(mutex_);
  calls_.insert(std::move(call));
}
void OpenGrpcCalls::Remove(const std::shared_ptr<grpc::ClientContext>& call) {
  const std::lock_guard lock(mutex_);
  calls_.erase(call);
  changed_.notify_all();
}

std::shared_ptr<grpc::Channel> GrpcServicesProvider::CreateChannel(const ClientConfig& clientConfig) {
  if (clientConfig.url.empty()) return nullptr;
  constexpr std::array<std::pair<const char*, int>, 7> kOptions{{{"grpc.keepalive_time_ms", 30000},
                                                                 {"grpc.keepalive_timeout_ms", 10000},
                                                                 {"grpc.keepalive_permit_without_calls", 1},
                                                                 {"grpc.http2.max_pings_without_data", 0},
                                                                 {"grpc.default_compression_algorithm", 2},
                                                                 {"grpc.default_compression_level", 1},
                                                                 {"grpc.compression_enabled", 1}}};
  grpc::ChannelArguments arguments;
  for (const auto& [name, value] : kOptions) arguments.SetInt(name, value);
  return grpc::CreateCustomChannel(clientConfig.url, Credentials(clientConfig), arguments);
}

Task<> GrpcServicesProvider::ConnectChannel() {
  const double due = Clock::Main().RealNow() + 10;
  const auto channel = channel_;
  const auto isConnected = [&] { return channel && channel->GetState(true) == GRPC_CHANNEL_READY; };
  co_await Until([&] { return isConnected() || Clock::Main().RealNow() >= due; });
  if (!isConnected()) throw std::runtime_error("the backend can't be reached");
  LogInfo("[GRPC services provider] Channel connected");
}
