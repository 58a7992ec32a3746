#include "engine/animation/skeleton.h"

#include "engine/platform/files.h"
#include "engine/render/drawing.h"

namespace {
using Json = nlohmann::ordered_json;  // the order of bones counts

constexpr auto kArt = "art/";

Vec2 PointOf(const Json& j) { return {j.at(0).get<float>(), -j.at(1).get<float>()}; }

class SkeletonReader {
 public:
  explicit SkeletonReader(const std::string& path) : path_(path), json_(Json::parse(Files::ReadAsset(path))) {}

  std::shared_ptr<Skeleton> Read() {
    Step("art", [&] {
      art_ = json_.at("art").get<std::string>();
      const Drawing& drawing = *Asset<Drawing>(kArt + art_);
      result_->reach = drawing.Area();
      for (const auto& part : drawing.Parts()) {
        AddBone(static_cast<int>(result_->bones.size()),
                {.name = part.id, .pivot = part.pivot, .part = PartOf(part.id)});
        parents_.push_back(part.parent);
      }
      result_->origin = PointOf(json_.at("origin"));
      result_->hangsOn = json_.value("on", "");
    });
    Step("setup", [&] { AddExtraBones(Section(json_, "setup"), true); });
    Step("setup", [&] { ReadSetup(Section(json_, "setup")); });
    for (const auto& [name, skin] : Section(json_, "skins").items())
      Step("skins." + name, [&] { AddExtraBones(skin, false); });
    for (const auto& [name, clip] : Section(json_, "clips").items())
      Step("clips." + name, [&] { AddExtraBones(Section(clip, "setup"), false); });
    Step("bones", [&] { LinkParents(); });
    for (const auto& [name, skin] : Section(json_, "skins").items())
      Step("skins." + name, [&] { ReadSkin(name, skin); });
    for (const auto& [name, clip] : Section(json_, "clips").items())
      Step("clips." + name, [&] { ReadClip(name, WithBase(clip)); });
    for (const auto& [role, names] : Section(json_, "roles").items())
      Step("roles." + role, [&] { ReadRole(role, names); });
    return result_;
  }

 private:
  template <class F>
  void Step(const std::string& where, F step) {
    try {
      step();
    } catch (const std::exception& e) {
      throw std::runtime_error(path_ + ": " + where + ": " + e.what());
    }
  }
  static const Json& Section(const Json& json, const char* key) {
    static const Json empty = Json::object();
    const auto found = json.find(key);
    return found == json.end() ? empty : *found;
  }

  // ---- parts ----
  int PartOf(const std::string& reference) {
    if (reference.empty()) return Clip::kHidden;
    const auto path = kArt + (reference.find(".svg") == std::string::npos ? art_ + "#" + reference : reference);
    const auto found = partIndices_.find(path);
    if (found != partIndices_.end()) return found->second;
    result_->parts.emplace_back(path);
    return partIndices_[path] = static_cast<int>(result_->parts.size()) - 1;
  }

  // ---- bones ----
  void AddBone(int index, Skeleton::Bone bone) {
    result_->bones.insert(result_->bones.begin() + index, std::move(bone));
  }
  int BoneOf(const std::string& name) const {
    const int bone = result_->FindBone(name);
    if (bone == Skeleton::kRoot) throw std::runtime_error("no bone \"" + name + "\"");
    return bone;
  }
  // Names that the drawing lacks. Parent and pivot come from their part's own file unless given. Those
  // that belong to a skin or a clip are hidden without it.
  void AddExtraBones(const Json& setup, bool isShown) {
    for (const auto& [name, entry] : setup.items()) {
      if (name == "root" || result_->FindBone(name) != Skeleton::kRoot) continue;
      const Json fields = entry.is_object() ? entry : Json{{"part", entry}};
      const int part = PartOf(fields.value("part", ""));
      Skeleton::Bone bone{.name = name, .part = isShown ? part : Clip::kHidden};
      std::string parent;
      if (part != Clip::kHidden) {
        const auto& path = result_->parts[static_cast<std::size_t>(part)].Path();
        const auto hash = path.find('#');
        if (hash != std::string::npos) {
          const auto* source = Asset<Drawing>(path.substr(0, hash))->Find(path.substr(hash + 1));
          bone.pivot = source->pivot;
          parent = source->parent;
        }
      }
      if (fields.contains("pivot")) bone.pivot = PointOf(fields["pivot"]);
      if (fields.contains("at")) {
        bone.shift = PointOf(fields["at"]) - bone.pivot;
        bone.pivot = PointOf(fields["at"]);
      }
      const auto after = fields.value("after", "");
      const int index = after.empty()      ? static_cast<int>(result_->bones.size())
                        : after == "first" ? 0
                                           : BoneOf(after) + 1;
      AddBone(index, std::move(bone));
      parents_.insert(parents_.begin() + index, fields.value("parent", parent));
    }
  }
  void LinkParents() {
    auto& bones = result_->bones;
    for (std::size_t i = 0; i < bones.size(); ++i)
      bones[i].parent = parents_[i].empty() || parents_[i] == "root" ? Skeleton::kRoot : BoneOf(parents_[i]);
    std::vector<bool> placed(bones.size());
    while (result_->parentsFirst.size() < bones.size()) {
      const auto before = result_->parentsFirst.size();
      for (std::size_t i = 0; i < bones.size(); ++i) {
        if (placed[i] || (bones[i].parent != Skeleton::kRoot && !placed[static_cast<std::size_t>(bones[i].parent)]))
          continue;
        placed[i] = true;
        result_->parentsFirst.push_back(static_cast<int>(i));
      }
      if (result_->parentsFirst.size() == before) throw std::runtime_error("bones hang on each other in a circle");
    }
  }

  static void ReadPose(const Json& fields, BonePose& pose) {
    if (fields.contains("rotate")) pose.angle = -fields["rotate"].get<float>();
    if (fields.contains("move")) pose.move = PointOf(fields["move"]);
    if (fields.contains("scale")) pose.scale = {fields["scale"].at(0).get<float>(), fields["scale"].at(1).get<float>()};
    if (fields.contains("alpha")) pose.alpha = fields["alpha"].get<float>();
  }
  void ReadSetup(const Json& setup) {
    for (const auto& [name, entry] : setup.items()) {
      if (name == "root") continue;
      auto& bone = result_->bones[static_cast<std::size_t>(BoneOf(name))];
      if (entry.is_object()) ReadPose(entry, bone.pose);
      if (entry.is_string() || entry.contains("part")) bone.part = PartOf(PartNameIn(entry));
    }
  }
  static std::string PartNameIn(const Json& entry) {
    return entry.is_string() ? entry.get<std::string>() : entry.at("part").get<std::string>();
  }
  void ReadSkin(const std::string& name, const Json& skin) {
    auto& parts = result_->skins[name];
    for (const auto& [bone, entry] : skin.items()) parts[BoneOf(bone)] = PartOf(PartNameIn(entry));
  }

  // ---- clips ----
  // A clip may take over another one's setup and tracks, except those it has itself.
  Json WithBase(const Json& clip) const {
    if (!clip.contains("base")) return clip;
    Json merged = WithBase(json_.at("clips").at(clip.at("base").get<std::string>()));
    merged.erase("events");
    for (const auto& [key, value] : clip.items()) {
      if (key != "setup" && key != "bones") {
        merged[key] = value;
        continue;
      }
      for (const auto& [bone, fields] : value.items())
        for (const auto& [field, content] : fields.items()) {
          merged[key][bone][field] = content;
          if (key == "setup" && merged.contains("bones") && merged["bones"].contains(bone))
            merged["bones"][bone].erase(field);
        }
    }
    return merged;
  }

  void ReadClip(const std::string& name, const Json& json) {
    Clip clip{.name = name,
              .duration = json.at("duration").get<float>(),
              .loop = json.value("loop", false),
              .cut = json.value("cut", false),
              .pivot = json.contains("pivot") ? PointOf(json["pivot"]) : result_->origin};
    std::map<int, Clip::BoneTracks> bones;
    const auto tracksOf = [&](const std::string& boneName) -> Clip::BoneTracks& {
      const int bone = boneName == "root" ? Skeleton::kRoot : BoneOf(boneName);
      const auto [found, isNew] = bones.try_emplace(bone);
      if (isNew) {
        found->second.bone = bone;
        found->second.startPart = Clip::kSkinDecides;
        if (bone != Skeleton::kRoot) found->second.pose = result_->bones[static_cast<std::size_t>(bone)].pose;
      }
      return found->second;
    };
    for (const auto& [bone, fields] : Section(json, "setup").items()) {
      auto& tracks = tracksOf(bone);
      ReadPose(fields, tracks.pose);
      if (fields.contains("part")) tracks.startPart = PartOf(fields["part"].get<std::string>());
    }
    for (const auto& [bone, fields] : Section(json, "bones").items()) ReadTracks(fields, tracksOf(bone));
    for (auto& [bone, tracks] : bones) clip.bones.push_back(std::move(tracks));
    for (const auto& event : json.value("events", Json::array()))
      clip.events.push_back({event.at(0).get<float>(), event.at(1).get<std::string>()});
    std::ranges::stable_sort(clip.events, {}, &Clip::Event::time);
    if (clip.duration <= 0) throw std::runtime_error("its duration must be positive");
    result_->clips.emplace(name, std::move(clip));
  }

  template <class T, class F>
  static void ReadKeys(const Json& keys, std::size_t values, Clip::Track<T>& track, F read) {
    for (const auto& key : keys) {
      const float time = key.at(0).get<float>();
      if (!track.keys.empty() && time < track.keys.back().time)
        throw std::runtime_error("keys must be in order of time");
      Ease ease = Ease::linear;
      if (key.size() > values + 1) {
        const auto named = ValueOf<Ease>(key.at(values + 1).template get<std::string>());
        if (!named) throw std::runtime_error("no ease is called " + key.at(values + 1).dump());
        ease = *named;
      }
      track.keys.push_back({time, read(key), ease});
    }
    if (track.keys.empty()) throw std::runtime_error("a track without keys");
  }
  void ReadTracks(const Json& fields, Clip::BoneTracks& tracks) {
    for (const auto& [channel, keys] : fields.items()) {
      if (channel == "rotate") {
        ReadKeys(keys, 1, tracks.angle, [](const Json& key) { return -key.at(1).get<float>(); });
      } else if (channel == "alpha") {
        ReadKeys(keys, 1, tracks.alpha, [](const Json& key) { return key.at(1).get<float>(); });
      } else if (channel == "move") {
        ReadKeys(keys, 2, tracks.move, [](const Json& key) {
          return Vec2{key.at(1).get<float>(), -key.at(2).get<float>()};
        });
      } else if (channel == "scale") {
        ReadKeys(keys, 2, tracks.scale, [](const Json& key) {
          return Vec2{key.at(1).get<float>(), key.at(2).get<float>()};
        });
      } else if (channel == "part") {
        ReadKeys(keys, 1, tracks.part, [&](const Json& key) {
          const int part = PartOf(key.at(1).get<std::string>());
          const bool isOwn =
              part != Clip::kHidden && part == result_->bones[static_cast<std::size_t>(tracks.bone)].part;
          return isOwn ? Clip::kOwnPart : part;
        });
      } else {
        throw std::runtime_error("no channel is called \"" + channel + "\"");
      }
    }
  }

  void ReadRole(const std::string& role, const Json& names) {
    auto& list = result_->roles[role];
    if (names.is_string()) list.push_back(names.get<std::string>());
    for (const auto& name : names.is_array() ? names : Json::array())
      for (const auto& single : name.is_array() ? name : Json::array({name})) list.push_back(single.get<std::string>());
  }

  std::string path_;
  Json json_;
  std::string art_;
  std::shared_ptr<Skeleton> result_ = std::make_shared<Skeleton>();
  std::vector<std::string> parents_;  // by bone
  std::map<std::string, int> partIndices_;
};
}  // namespace

std::shared_ptr<Skeleton> AssetLoader<Skeleton>::Load(const std::string& path) { return SkeletonReader(path).Read(); }

const Clip* Skeleton::FindClip(std::string_view name) const {
  const auto found = clips.find(name);
  return found == clips.end() ? nullptr : &found->second;
}
int Skeleton::FindBone(std::string_view name) const {
  const auto found = std::ranges::find(bones, name, &Bone::name);
  return found == bones.end() ? kRoot : static_cast<int>(found - bones.begin());
}
const std::vector<std::string>& Skeleton::Role(std::string_view role) const {
  static const std::vector<std::string> none;
  const auto found = roles.find(role);
  return found == roles.end() ? none : found->second;
}
