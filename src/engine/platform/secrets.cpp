#include "engine/platform/secrets.h"

#include <libsecret/secret.h>

#include "engine/log.h"
#include "engine/platform/desktop_thread.h"
#include "engine/platform/files.h"
#include "engine/reflect/json.h"
#include "engine/time/waits.h"

// No message of an error about a secret's content may reach the log: it could quote the secret.
namespace {
// A locked keyring doesn't find by the name of the schema, and would not ask to be unlocked.
const SecretSchema kSchema{"penguin.Secret",
                           SECRET_SCHEMA_DONT_MATCH_NAME,
                           {{"folder", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"name", SECRET_SCHEMA_ATTRIBUTE_STRING}}};

struct Problem {
  GError* error = nullptr;
  ~Problem() { g_clear_error(&error); }
};

// What the keyring could not take. An entry here is newer than the keyring's, and an empty one means
// that the keyring's is deleted.
class SecretFile {
 public:
  explicit SecretFile(const std::string& folder) : file_(Files::Path(folder) / "secrets.json") {
    if (!std::filesystem::exists(file_)) return;
    try {
      ParseJson(Files::Read(file_)).get_to(secrets_);
    } catch (const std::exception&) {
      LogError("the file of secrets is damaged and kept as {}", Files::SetAside(file_).string());
    }
  }
  std::optional<std::string> Get(const std::string& name) const {
    const auto found = secrets_.find(name);
    return found == secrets_.end() ? std::nullopt : std::optional(found->second);
  }
  void Set(const std::string& name, const std::string& value) {
    if (Get(name) == value) return;
    secrets_[name] = value;
    Files::WriteAtomically(file_, nlohmann::json(secrets_).dump());
  }
  void Drop(const std::string& name) {
    if (secrets_.erase(name) == 0) return;
    Files::WriteAtomically(file_, nlohmann::json(secrets_).dump());
  }

 private:
  Files::Path file_;
  std::map<std::string, std::string> secrets_;
};

// One secret, handled on the desktop's thread.
struct Secret {
  std::string folder, name;
  GCancellable* cancellable;

  bool HasKeyring() const {
    if (!DesktopThread::SessionBus(cancellable)) return false;
    Problem problem;
    SecretService* service = secret_service_get_sync(SECRET_SERVICE_OPEN_SESSION, cancellable, &problem.error);
    if (!service) return problem.error->domain == G_IO_ERROR;  // one that doesn't answer is there
    g_object_unref(service);
    return true;
  }
  bool StoreInKeyring(const std::string& value) const {
    if (!HasKeyring()) return false;
    Problem problem;
    if (value.empty()) {
      secret_password_clear_sync(&kSchema, cancellable, &problem.error, "folder", folder.c_str(), "name", name.c_str(),
                                 nullptr);
    } else {
      secret_password_store_sync(&kSchema, SECRET_COLLECTION_DEFAULT, ("Penguin: " + name).c_str(), value.c_str(),
                                 cancellable, &problem.error, "folder", folder.c_str(), "name", name.c_str(), nullptr);
    }
    return !problem.error;
  }
  void Store(const std::string& value) const {
    SecretFile file(folder);
    if (StoreInKeyring(value)) {
      file.Drop(name);
    } else {
      file.Set(name, value);
    }
  }
  std::optional<std::string> Read() const {
    if (auto value = SecretFile(folder).Get(name)) {
      Store(*value);
      return value;
    }
    if (!HasKeyring()) return "";
    Problem problem;
    char* found = secret_password_lookup_sync(&kSchema, cancellable, &problem.error, "folder", folder.c_str(), "name",
                                              name.c_str(), nullptr);
    if (found) {
      std::string value(found);
      secret_password_free(found);
      return value;
    }
    if (problem.error) return std::nullopt;
    // A locked one that the player didn't unlock is not found, but is there.
    GList* items = secret_password_search_sync(&kSchema, SECRET_SEARCH_NONE, cancellable, &problem.error, "folder",
                                               folder.c_str(), "name", name.c_str(), nullptr);
    const bool isThere = items || problem.error;
    g_list_free_full(items, g_object_unref);
    return isThere ? std::nullopt : std::optional<std::string>("");
  }
};
}  // namespace

Task<std::optional<std::string>> Secrets::Read(std::string name) {
  const Completion<std::optional<std::string>> answer;
  DesktopThread::Main().Run([=, folder = Files::DataFolder().string()](GCancellable* cancellable) {
    answer.Set(Secret{folder, name, cancellable}.Read());
  });
  co_return co_await answer;
}
void Secrets::Store(const std::string& name, const std::string& value) {
  DesktopThread::Main().Run([=, folder = Files::DataFolder().string()](GCancellable* cancellable) {
    Secret{folder, name, cancellable}.Store(value);
  });
}
void Secrets::Delete(const std::string& name) { Store(name, ""); }
