#pragma once
#include <functional>
#include <map>

#include "engine/reflect/json.h"

enum class MessageType { None = 0, Error = 1, Alert = 2 };
struct RemoteValidationResult {
  bool Result = true;
  MessageType Type = MessageType::None;
  std::string Title, Message;
};
ENUM(RemoteMark, RemoteMinAttribute, RemoteMaxAttribute, RemoteOneOfAttribute)

// Checks what people have written on a server before it reaches a field: some rules hold for every field,
// the others for those with a minimum, a maximum or a list of allowed values. What is refused is told.
class RemoteConfigValidatorService {
 public:
  using Validator = std::function<RemoteValidationResult(const RemoteField& field, const std::string& value)>;
  using Alert = std::function<void(const std::string& title, const std::string& message)>;
  explicit RemoteConfigValidatorService(Alert sendAlert);

  RemoteConfigValidatorService& RegisterAuto(const std::string& name, Validator validator);
  RemoteConfigValidatorService& Register(RemoteMark mark, Validator validator);  // in place of the one it has

  // With validateAll every fault is told, otherwise only the first kind.
  bool Validate(const RemoteField& field, const std::string& value, bool validateAll = false) const;

 private:
  bool Tell(const RemoteField& field, const RemoteValidationResult& result) const;
  Alert sendAlert_;
  std::map<std::string, Validator> autoValidators_;
  std::map<RemoteMark, Validator> validators_;
};
