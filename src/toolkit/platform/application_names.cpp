/*
 * Builds identifiers in the order prefix, company, product, type, suffix. A prefix or suffix that
 * is blank after trimming adds no underscore. Company "My Co", product "Game" and type "A.B" give
 * "My_Co_Game_A_B".
 */
#include "toolkit/platform/application_names.h"

#include "core/platform/target_settings.h"
#include "core/util/strings.h"

std::string ApplicationNames::CompanyName() { return Trimmed(TargetSettings::ApplicationCompany()); }
std::string ApplicationNames::ProductName() { return Trimmed(TargetSettings::ApplicationName()); }
std::string ApplicationNames::Value() { return CompanyName() + "_" + ProductName(); }

std::string ApplicationNames::GetUniqueId(std::string_view type, std::string_view prefix, std::string_view suffix) {
  std::string id = fmt::format("{}_{}", Value(), type);
  if (const auto text = Trimmed(prefix); !text.empty()) id = fmt::format("{}_{}", text, id);
  if (const auto text = Trimmed(suffix); !text.empty()) id = fmt::format("{}_{}", id, text);
  // Runs last, so that separators inside the names, prefix and suffix are replaced too.
  std::ranges::replace_if(
      id, [](char c) { return std::string_view(" -,.").find(c) != std::string_view::npos; }, '_');
  return id;
}
