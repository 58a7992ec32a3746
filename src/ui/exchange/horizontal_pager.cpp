/*
 * Turns a count of items into pages and keeps the scroll view, arrows and points in step with
 * currentPage_. Arrows and the end of a drag both go through GoToPage, which clamps the page and
 * scrolls to it. Init has to run first, as it sets the page count and creates the points.
 */
#include "ui/exchange/horizontal_pager.h"

#include "engine/scene/world.h"

template struct Registered<HorizontalPager>;

namespace {
constexpr int kItemsPerPage = 3;
constexpr double kSecondsToScroll = 0.2, kSecondsToMark = 0.3;
constexpr float kCurrentPointSize = 1.2f;
}  // namespace

int HorizontalPager::GetTotalPages(int itemCount, int itemsPerPage) {
  // Rounds up: 7 items give (7 + 2) / 3 = 3 pages, and none still give 1.
  return std::max(1, (itemCount + itemsPerPage - 1) / itemsPerPage);
}
void HorizontalPager::OnEnable() {
  Listen(nextPageButton->clicked, [this] { GoToPage(currentPage_ + 1); });
  Listen(previousPageButton->clicked, [this] { GoToPage(currentPage_ - 1); });
  Listen(scrollRect->released, &HorizontalPager::OnEndDrag);
}
void HorizontalPager::Init(int itemsCount) {
  totalPages_ = GetTotalPages(itemsCount, kItemsPerPage);
  currentPage_ = 0;
  // Points from an earlier Init are reused, and just the shortfall is created.
  while (createdPoints_.size() < static_cast<std::size_t>(totalPages_))
    createdPoints_.emplace_back(&GetWorld().Instantiate(*navigationPoint, *points));
  scrollRect->SetProgress({});
  EnablePoint(0);
  CheckButtons();
}

float HorizontalPager::PositionOf(int page) const {
  // Progress runs from 0 to 1, so three pages rest at 0, 0.5 and 1; a single page must not divide
  // by zero.
  return totalPages_ > 1 ? static_cast<float>(page) / static_cast<float>(totalPages_ - 1) : 0;
}
void HorizontalPager::OnEndDrag() {
  const float position = scrollRect->Progress().x;
  int nearest = 0;
  // With three pages, a release at 0.3 is 0.2 from page 1 and 0.3 from page 0, so page 1 wins; a
  // tie keeps the earlier page.
  for (int page = 1; page < totalPages_; ++page)
    if (std::abs(PositionOf(page) - position) < std::abs(PositionOf(nearest) - position)) nearest = page;
  GoToPage(nearest);
}
void HorizontalPager::GoToPage(int page) {
  currentPage_ = std::clamp(page, 0, totalPages_ - 1);
  CheckButtons();
  // Both the previous tween and the view's own motion must end, or they would pull against the new
  // scroll.
  scrolling_.Kill();
  scrollRect->Stop();
  scrolling_ = Sequence(*this);
  scrolling_.Append(Tween::To<Vec2>([this] { return scrollRect->Progress(); },
                                    [this](Vec2 progress) { scrollRect->SetProgress(progress); },
                                    {PositionOf(currentPage_), 0}, kSecondsToScroll, Ease::sineInOut));
  // The arrows change at once, but the point waits until the scroll has arrived.
  scrolling_.AppendCallback([this] { EnablePoint(currentPage_); }).Play();
}
void HorizontalPager::CheckButtons() {
  previousPageButton->GetNode().SetActive(currentPage_ > 0);
  nextPageButton->GetNode().SetActive(currentPage_ + 1 < totalPages_);
}
void HorizontalPager::EnablePoint(int index) {
  int i = 0;
  for (const auto& point : createdPoints_) {
    const bool isCurrent = i++ == index;
    point->Get<Image>()->texture = isCurrent ? enablePicture : disablePicture;
    const float size = isCurrent ? kCurrentPointSize : 1;
    Sequence(*point).Append(Tween::ToScale(point, {size, size}, kSecondsToMark, Ease::backOut)).Play();
  }
}
