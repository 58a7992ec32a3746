/*
 * Opens the legal text whose link was clicked. OnPointerUp keeps the point and OnClick looks up
 * the link there, so the pointer's release has to arrive first.
 */
#include "core/gui/text_links_reactor.h"

#include "engine/platform/links.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"

template struct Registered<TextLinksReactor>;
template struct RegisteredSettings<LegalLinks>;

void TextLinksReactor::OnClick() {
  const std::string id = Get<Label>()->LinkAt(point_);
  const auto& links = LegalLinks::Instance();
  const std::string address = id == "PrivacyPolicy" ? links.privacyPolicyLink
                              : id == "TermsOfUse"  ? links.termsOfUseLink
                                                    : "";
  // An unknown id or an address not filled in ends here, before LinkClicked is raised.
  if (address.empty()) return;
  LinkClicked.Raise(_soundType);
  LegalLinks::Open(address);
}

bool LegalLinks::Open(const std::string& link) {
  return link.starts_with("pages/") ? Links::OpenPage(link) : Links::Open(link);
}
