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
                                                       {"<COLOR=RED><Link=a><U>x</U></LINK></Color>", "x"},
                                                       {"<size=-3>x<size=1e9>y", "<size=-3>x<size=1e9>y"},
                                                       {"ж\xFF", "??"},
                                                       {"\xD0x", "?x"},               // cut off
                                                       {"\xC0\xBC/b>", R"(??/b>)"},   // a bracket written too long
                                                       {"\xED\xA0\x80", "???"},       // half of a pair
                                                       {"\xF4\x90\x80\x80", "????"},  // beyond the last letter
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

TEST(TextLayout, ShrinksBeforeItCutsAWord) {
  TextStyle style;
  const Vec2 box{200, 300};  // high enough for the word in two parts
  style.size = TextLayout::BestFit("Congratulations!", style, box, 10, 80);
  EXPECT_LT(style.size, 80);
  EXPECT_EQ(TextLayout("Congratulations!", style, box).LineCount(), 1);
  EXPECT_EQ(TextLayout::BestFit("Congratulations!", style, {20, 300}, 36, 80), 36);
}

TEST(Font, KernsAndBorrowsLetters) {
  for (const char* path : {"fonts/Dosis-ExtraBold.otf", "fonts/Quicksand-Bold.ttf"}) {
    const Font& font = *Asset<Font>(path);
    EXPECT_LT(font.Kerning('T', 'e'), -0.05f) << path;
    EXPECT_EQ(font.Kerning('1', '1'), 0) << path;
    EXPECT_EQ(font.Advance(U'ж'), Asset<Font>("fonts/Comfortaa-Bold.ttf")->Advance(U'ж')) << path;
    EXPECT_EQ(font.Advance(U'\u2060'), 0) << path;  // a joiner takes no room
  }
}

TEST(TextLayout, StandsSharpInTheMiddle) {
  // Wherever the text lies between two pixels, its upper and lower edges are whole and equally far from the middle.
  for (const float shift : {0.f, 0.7f, 1.6f, 2.9f}) {
    const auto picture = Drawn(
        [&](Painter& painter) {
          painter.SetView(Affine::Move({284, 160}) * Affine::Stretch({Screen::Ratio(), Screen::Ratio()}));
          TextLayout("HIH", {.size = 200}, {}).Draw(painter, Affine::Move({0, shift}));
        },
        {0, 0, 0, 1});
    std::vector<int> brightest;  // of each row
    for (int y = 0; y < picture.height; ++y) {
      int most = 0;
      for (int x = 0; x < picture.width; ++x) most = std::max(most, static_cast<int>(picture.At(x, y) & 0xFF));
      brightest.push_back(most);
    }
    const auto isLit = [](int level) { return level > 20; };
    const auto top = std::ranges::find_if(brightest, isLit) - brightest.begin();
    const auto bottom = std::ranges::find_if(brightest.rbegin(), brightest.rend(), isLit) - brightest.rbegin();
    EXPECT_NEAR(static_cast<float>(top), static_cast<float>(bottom) - 2 * shift * Screen::Ratio(), 1.5f) << shift;
    EXPECT_GT(brightest[brightest.size() - 1 - static_cast<std::size_t>(bottom)], 200) << shift;
  }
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
