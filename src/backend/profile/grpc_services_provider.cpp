/*
 * Keeps one channel to the backend and sends single calls over it as raw bytes. Exchange registers
 * a call in openCalls_, starts it and waits for gRPC's callback, which sets the answer and removes
 * the call. That callback uses the provider, so openCalls_ is declared last: it is destroyed
 * first, and its destructor cancels the calls and waits for them while stubs and channel still
 * exist.
 */
#include "backend/profile/grpc_services_provider.h"

#include <grpcpp/security/credentials.h>

#include "engine/log.h"

namespace {
std::shared_ptr<grpc::ChannelCredentials> Credentials(const ClientConfig& config) {
  // What is sent in the clear must not leave this machine; these refuse any other address.
  if (!config.useSslConnection) return grpc::experimental::LocalCredentials(LOCAL_TCP);
  // Empty options mean gRPC's default root certificates and no certificate of the client's own.
  if (config.certificate.empty()) return grpc::SslCredentials({});
  // gRPC's order is roots, private key, certificate chain. All three are strings, so a swap would
  // compile.
  return grpc::SslCredentials({config.rootCertificate, config.certificateKey, config.certificate});
}
}  // namespace

OpenGrpcCalls::~OpenGrpcCalls() {
  std::unique_lock lock(mutex_);
  // The copy allows cancelling without the lock, which Remove needs when a cancelled call comes
  // back. It also keeps each context alive until TryCancel has returned.
  const auto calls = calls_;
  lock.unlock();
  for (const auto& call : calls) call->TryCancel();
  lock.lock();
  // Cancelling only asks for an end. The callbacks still have to run, and each takes its call out
  // of the set.
  changed_.wait(lock, [this] { return calls_.empty(); });
}
void OpenGrpcCalls::Add(std::shared_ptr<grpc::ClientContext> call) {
  const std::lock_guard lock(mutex_);
  calls_.insert(std::move(call));
}
void OpenGrpcCalls::Remove(const std::shared_ptr<grpc::ClientContext>& call) {
  const std::lock_guard lock(mutex_);
  calls_.erase(call);
  // Notified under the lock, so the waiting destructor can't go on and destroy the condition
  // variable during this call.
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

// Between calls nobody else drives a connection that is being made.
bool GrpcServicesProvider::DriveConnection(grpc::CompletionQueue& queue) const {
  // The argument true makes an idle channel start to connect.
  const auto state = channel_->GetState(true);
  if (state == GRPC_CHANNEL_READY) return true;
  void* tag = nullptr;
  bool hasChanged = false;
  // Puts exactly one event in the queue, on a change or after a millisecond. Next therefore blocks
  // only briefly, and takes that event out again before the following round.
  channel_->NotifyOnStateChange(state, std::chrono::system_clock::now() + std::chrono::milliseconds(1), &queue, tag);
  queue.Next(&tag, &hasChanged);
  return false;
}
Task<> GrpcServicesProvider::ConnectChannel() {
  if (!channel_) throw std::runtime_error("no backend is configured");
  const double due = Clock::Main().RealNow() + 10;
  bool isConnected = false;
  grpc::CompletionQueue queue;
  co_await Until([&] { return (isConnected = DriveConnection(queue)) || Clock::Main().RealNow() >= due; });
  if (!isConnected) {
    // A call that can't leave fails at once, and tells what the channel keeps to itself.
    const auto call = co_await Exchange("/", "", {}, 1);
    const auto why = call.status.error_message();
    const bool isWithoutCertificates = why.starts_with("empty address list");  // what it calls an unusable one
    throw std::runtime_error("the backend can't be reached: " +
                             (isWithoutCertificates ? "its certificates are missing or damaged" : Printable(why)));
  }
  LogInfo("[GRPC services provider] Channel connected");
}

Task<GrpcReply<std::string>> GrpcServicesProvider::Exchange(std::string path, std::string request, GrpcHeaders headers,
                                                            double seconds) {
  // A missing channel is reported as a failed status here, whereas ConnectChannel throws.
  if (!channel_) co_return {{grpc::StatusCode::UNAVAILABLE, "no backend is configured"}, {}};
  struct State {
    grpc::ClientContext context;
    grpc::ByteBuffer request, response;
  };
  // gRPC goes on using context and buffers after a dropped task, so they can't live in the
  // coroutine's frame.
  const auto state = std::make_shared<State>();
  const grpc::Slice bytes(request);
  state->request = grpc::ByteBuffer(&bytes, 1);
  for (const auto& [name, value] : headers) state->context.AddMetadata(name, value);
  state->context.set_deadline(std::chrono::system_clock::now() +
                              std::chrono::milliseconds(std::llround(seconds * 1000)));
  // Points to the context but shares ownership of the whole State. Whoever holds it, such as the
  // callback or openCalls_, keeps the buffers alive too.
  const std::shared_ptr<grpc::ClientContext> context(state, &state->context);
  // A shared_ptr runs its deleter even for a null pointer. This local dies with the coroutine, so
  // dropping the task cancels the call; after a finished call the cancel has no effect.
  const std::shared_ptr<void> canceller(nullptr, [context](void*) { context->TryCancel(); });

  const Completion<grpc::Status> answer;
  // Must come before the call starts. The callback may run at once on another thread, and a Remove
  // ahead of the Add would leave an entry for which the destructor waits forever.
  openCalls_.Add(context);
  const auto onAnswer = [this, context, answer](grpc::Status status) {
    answer.Set(std::move(status));
    // Comes last, because it can let the destructor of openCalls_ finish, after which the provider
    // must not be touched.
    openCalls_.Remove(context);
  };
  GetServiceClient<grpc::GenericStub>().UnaryCall(context.get(), path, {}, &state->request, &state->response, onAnswer);
  grpc::Status status = co_await answer;
  grpc::Slice slice;
  // A good status without readable bytes becomes a failure, so that callers need to check the
  // status only.
  if (status.ok() && !state->response.DumpToSingleSlice(&slice).ok())
    status = {grpc::StatusCode::INTERNAL, "there is no answer"};
  co_return {std::move(status), std::string(slice.begin(), slice.end())};
}
