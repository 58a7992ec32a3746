#include "engine/ui/markup.h"
#include "engine/ui/text_layout.h"
#include "tests/engine/render/picture.h"

namespace {
std::string Letters(const Markup& markup) {
  std::string text;
  for (const auto& item : markup.items)
    text += item.letter ? item.letter < 128 ? static_cast<char>(item.letter) : '?' : '*';
  return text;
}
}  // namespace

TEST(Markup, ReadsItsTagsAndLeavesTheRest) {
  const std::pair<const char*, const char*> cases[] = {{R"(5 <sprite name="coin"> a)", "5 * a"},
                                                       {"a < b > c", "a < b > c"},
                                                       {"<u>x</u><b>y</b>", "xy"},
                                                       {"<strange>x", "<strange>x"},
                                                       {"<color=#12>x", "<color=#12>x"},
                                                       {"<color=green>x</color>", "x"},
                                                       {"ж\xFF", "??"},
                                                       {"</color></size></u>x", "x"},
                                                       {"1 < 2", "1 < 2"}};
  for (const auto& [text, letters] : cases) EXPECT_EQ(Letters(Markup::Parse(text)), letters);
  const auto links = Markup::Parse(R"(a<link="terms">b</link>c)");
  EXPECT_TRUE(links.items[0].link == -1 && links.links.at(static_cast<std::size_t>(links.items[1].link)) == "terms" &&
              links.items[2].link == -1);
}

TEST(TextLayout, BreaksLinesAndFits) {
  TextStyle style;
  const TextLayout one("The penguin flies", style, {1000, 0}), wrapped("The penguin flies", style, {200, 0});
  EXPECT_EQ(one.LineCount(), 1);
  EXPECT_GT(wrapped.LineCount(), 1);
  EXPECT_LE(wrapped.Size().x, 200);
  EXPECT_EQ(TextLayout("a\n\nb", style, {0, 0}).LineCount(), 3);
  EXPECT_GT(TextLayout("Supercalifragilistic", style, {100, 0}).LineCount(), 2);
  const float size = TextLayout::BestFit("The penguin flies", style, {150, 60}, 10, 80);
  style.size = size;
  const Vec2 fitted = TextLayout("The penguin flies", style, {150, 60}).Size();
  EXPECT_TRUE(fitted.x <= 150 && fitted.y <= 60 && size > 15) << size;
  EXPECT_EQ(TextLayout(R"(go <link="shop">there</link>)", style, {300, 50}).LinkAt({20, 0}), "shop");
}

TEST(TextLayout, LooksAsTheGuideSays) {
  const auto picture = Drawn([](Painter& painter) {
    painter.SetView({{0.25f, 0}, {0, 0.25f}, {284, 160}});
    TextStyle big{.size = 260, .outline = 18, .drop = 12};
    TextLayout("TAP TO PLAY", big, {2200, 0}).Draw(painter, Affine::Move({0, 400}));
    TextStyle number{.size = 300, .color = Color::FromText("#FFD873"), .outline = 18, .drop = 12};
    painter.Fill(Rect::At({-500, 0}, {1000, 300}), Color::FromText("#3F57A8"));
    TextLayout(R"(1,234 <sprite name="coin">)", number, {1100, 300}).Draw(painter, Affine::Move({-500, 0}));
    TextStyle sentence{.font = Asset<Font>("fonts/Quicksand-Bold.ttf"),
                       .size = 110,
                       .color = Color::FromText("#232A5C"),
                       .align = TextAlign::Left};
    TextLayout("Fly <color=#F4475C>farther</color> than\nyour <u>friends</u>. Привет!", sentence, {1000, 300})
        .Draw(painter, Affine::Move({620, 0}));
    TextLayout("turned", big, {}).Draw(painter, Affine::Move({0, -400}) * Affine::Turn(12), {1, 1, 1, 0.6f});
  });
  ExpectPicture(picture, "text");
}
