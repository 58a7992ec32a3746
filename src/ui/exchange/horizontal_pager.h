#pragma once
#include "engine/animation/sequence.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"

// Shows a row of things three at a time: it comes to rest on whole pages, moved by a finger or by its arrows, and
// a row of points tells which one is seen.
class HorizontalPager : public Component {
 public:
  REFLECT(HorizontalPager, scrollRect, nextPageButton, previousPageButton, navigationPoint, points, enablePicture,
          disablePicture)
  void Init(int itemsCount);  // starts at the first page
  static int GetTotalPages(int itemCount, int itemsPerPage);

  void OnEnable() override;
  void OnDisable() override { scrolling_.Kill(); }

 private:
  void OnEndDrag();
  void GoToPage(int page);
  float PositionOf(int page) const;
  void EnablePoint(int index);
  void CheckButtons();

  Ref<ScrollView> scrollRect;
  Ref<Button> nextPageButton, previousPageButton;
  Asset<Template> navigationPoint;
  Ref<Node> points;
  Asset<Texture> enablePicture, disablePicture;

  std::vector<Ref<Node>> createdPoints_;
  int totalPages_ = 1, currentPage_ = 0;
  Sequence scrolling_;
};
