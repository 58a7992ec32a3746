/*
 * Gets textures for billboards from the ad server or from the game's own drawings, and reports
 * events to the server. LoadAd asks for an ad, fetches its picture, checks the size that it states
 * and only then unpacks it on a worker. NextPoster takes the drawings of a format in turn and
 * shares textures that are still in use.
 */
#include "services/ads/posters/gadsme_sdk.h"

#include "engine/reflect/json.h"
#include "engine/render/drawing.h"
#include "engine/time/waits.h"
#include "engine/time/workers.h"
#include "services/ads/posters/gadsme_placement_extensions.h"
#include "services/ads/posters/gadsme_settings.h"

namespace {
// The size that a PNG states, before anything of it is unpacked.
Vec2 StatedSize(const std::string& png) {
  constexpr std::string_view kBeginning = "\x89PNG\r\n\x1a\n";
  // The signature takes 8 bytes, the length and type of the first chunk another 8, so the width
  // starts at byte 16 and the height at 20.
  constexpr std::size_t kWidth = 16, kHeight = 20;
  if (!png.starts_with(kBeginning) || png.size() < kHeight + 4) return {};
  const auto number = [&](std::size_t at) {
    std::uint32_t value = 0;
    // PNG puts the highest byte first: 00 00 05 00 gives 5 << 8 = 1280. Without the cast, a byte
    // from 0x80 up could be sign-extended and spoil the higher bits.
    for (std::size_t i = at; i < at + 4; ++i) value = value << 8 | static_cast<unsigned char>(png[i]);
    return static_cast<float>(value);
  };
  return {number(kWidth), number(kHeight)};
}
// Off the main thread: the game goes on meanwhile. Null when `make` fails.
Task<std::shared_ptr<const Texture>> MadeInBackground(std::function<Pixels()> make, Vec2 size) {
  const Completion<std::shared_ptr<Pixels>> made;
  Workers::Run([=] {
    // The exception ends here as a null result, so the coroutine that awaits `made` still goes on.
    try {
      made.Set(std::make_shared<Pixels>(make()));
    } catch (const std::exception&) {
      made.Set(nullptr);
    }
  });
  const auto pixels = co_await made;
  if (!pixels) co_return nullptr;
  // The picture hangs down from the origin: 300x250 covers x from 0 to 300 and y from -250 to 0.
  co_return std::make_shared<const Texture>(std::move(*pixels), Rect{{0, -size.y}, {size.x, 0}});
}
}  // namespace

AdFormat AdFormat::FromText(std::string_view name) {
  if (name == "300x250") return {std::string(name), Kind::Banner, 300, 250};
  if (name == "16x9") return {std::string(name), Kind::Video, 1280, 720};
  throw std::runtime_error(fmt::format("\"{}\" is no format of ads", name));
}

GadsmeSdk::GadsmeSdk()
    : server_(GadsmeSettings::Instance().serverAddress, [this] {
        // Reads the member when called, so a later change of consent counts. It holds `this`, so
        // the object must stay where it is.
        return nlohmann::json{{"has_user_consent", hasUserConsent_}};
      }) {}

bool GadsmeSdk::HasServer() const { return !GadsmeSettings::Instance().serverAddress.empty(); }

Task<std::optional<PlacedAd>> GadsmeSdk::LoadAd(std::string placementId, AdFormat format) {
  constexpr double kTimeout = 30;
  constexpr std::size_t kLargest = 8 << 20;
  constexpr float kWidest = 2048;
  const WebResponse answer = co_await server_.Post(
      "load",
      {{"placement", placementId}, {"format", format.name}, {"width", format.width}, {"height", format.height}});
  JsonSource source{.file = "the ad server's poster", .strict = false};
  auto ad = answer.IsOk() ? FromJson<PlacedAd>(answer.body, source) : PlacedAd();
  // A refused request left an empty PlacedAd and ends here too. An ad without creative_id would
  // pass for one of the game's own posters.
  if (!source.problems.empty() || ad.creative_id.empty() || ad.picture.empty()) co_return std::nullopt;

  WebResponse picture = co_await Fetch({.url = ad.picture, .timeout = kTimeout, .sizeLimit = kLargest});
  const Vec2 size = StatedSize(picture.body);
  // Checked before unpacking, which could take far more memory than the file. A video's ratio
  // alone would let 4096x2304 through; the width limit stops it.
  if (!picture.IsOk() || size.x > kWidest || !GadsmePlacementExtensions::IsSizeOf(format, size)) co_return std::nullopt;
  ad.texture = co_await MadeInBackground([png = std::move(picture.body)] { return Pixels::LoadPng(png); }, size);
  if (!ad.texture) co_return std::nullopt;
  co_return ad;
}

Task<std::optional<PlacedAd>> GadsmeSdk::NextPoster(AdFormat format) {
  constexpr float kHeight = 450;  // pixels, about as large as they are ever seen
  const auto& all = GadsmeSettings::Instance().posters;
  const auto found = all.find(format.name);
  if (found == all.end() || found->second.empty()) co_return std::nullopt;
  // Each format has its own counter, starting at 0: three posters come as 0, 1, 2, 0.
  const std::string file = found->second[nextPoster_[format.name]++ % found->second.size()];
  PlacedAd poster;
  poster.texture = posters_[file].lock();
  if (!poster.texture) {
    const Drawing* drawing = Asset<Drawing>(file).Get();
    // A drawing 9 units high gets 450 / 9 = 50 pixels per unit; its rectangle stays in units.
    const float pixelsPerUnit = kHeight / drawing->Area().Height();
    posters_[file] = poster.texture = co_await MadeInBackground(
        [=] { return drawing->Rasterise(nullptr, drawing->Area(), pixelsPerUnit); }, drawing->Area().Size());
  }
  co_return poster;
}

void GadsmeSdk::Tell(const std::string& placementId, const AdFormat& format, const PlacedAd& ad,
                     const std::string& event) {
  server_.Tell(
      {{"event", event}, {"placement", placementId}, {"format", format.name}, {"creative_id", ad.creative_id}});
}
