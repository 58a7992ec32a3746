/*
 * Reads a skeleton from JSON into bones, parts, skins, clips and roles, and answers lookups by
 * name. SkeletonReader first gathers every bone, from the drawing, the setup, the skins and the
 * clips, and only then turns parent names into indices. After that it reads poses, skins and
 * tracks, which store bone indices, and last the roles, whose names are checked against all the
 * rest. Errors are exceptions that gain their place in the data on the way up. A reader keeps
 * state between these steps and serves one skeleton.
 */
#include "engine/animation/skeleton.h"

#include "engine/platform/files.h"
#include "engine/reflect/json.h"
#include "engine/render/drawing.h"

namespace {
using Json = nlohmann::ordered_json;  // the order of bones counts

constexpr auto kArt = "art/";

// Runs one part of the reading; what goes wrong in it is told with the way there.
template <class F>
void In(const std::string& where, F read) {
  try {
    read();
  } catch (const std::exception& e) {
    // Nested calls each put their own place in front, so a fault deep inside reads like "setup:
    // arm: expected an object".
    throw std::runtime_error(where + ": " + e.what());
  }
}
const Json& Section(const Json& json, const char* key) {
  // A missing section reads as an empty object, so that loops over it do nothing; it is static
  // because a reference to it is returned.
  static const Json empty = Json::object();
  const auto found = json.find(key);
  return found == json.end() ? empty : *found;
}
// Throws on an unknown key, so that a misspelt field is reported instead of being ignored.
void Allow(const Json& json, std::initializer_list<std::string_view> keys) {
  if (!json.is_object()) throw std::runtime_error("expected an object, found " + json.dump());
  for (const auto& [key, value] : json.items())
    if (std::ranges::find(keys, key) == keys.end()) throw std::runtime_error("nothing is called \"" + key + "\" here");
}

// Here y turns up, and with it the angles.
Vec2 PointOf(const Json& j) { return {j.at(0).get<float>(), -j.at(1).get<float>()}; }
// Scales are factors, so turning y over leaves their signs alone.
Vec2 ScaleOf(const Json& j) { return {j.at(0).get<float>(), j.at(1).get<float>()}; }
float AngleOf(const Json& j) { return -j.get<float>(); }

class SkeletonReader {
 public:
  std::shared_ptr<Skeleton> Read(const std::string& text) {
    json_ = ParseJson<Json>(text);
    Allow(json_, {"art", "origin", "on", "setup", "skins", "roles", "clips"});
    art_ = json_.at("art").get<std::string>();
    // The drawing's parts become bones in their own order; the bones added later are placed among
    // them.
    for (const auto& part : Asset<Drawing>(kArt + art_)->Parts())
      AddBone(result_->bones.size(), {.name = part.id, .pivot = part.pivot, .part = PartOf(part.id)}, part.parent);
    In("origin", [&] { result_->origin = PointOf(json_.at("origin")); });
    result_->hangsOn = json_.value("on", "");

    // All bones first: drawing order and parents mix them.
    In("setup", [&] { AddExtraBones(Section(json_, "setup"), true); });
    ForEach("skins", [&](const std::string&, const Json& skin) { AddExtraBones(skin, false); });
    ForEach("clips", [&](const std::string&, const Json& clip) { AddExtraBones(Section(clip, "setup"), false); });
    LinkParents();

    In("setup", [&] { ReadSetup(Section(json_, "setup")); });
    // With no entries of its own this skin takes each bone's part as the setup left it, so it has
    // to come after ReadSetup.
    ReadSkin("", Json::object());
    ForEach("skins", [&](const std::string& name, const Json& skin) { ReadSkin(name, skin); });
    ForEach("clips", [&](const std::string& name, const Json& clip) {
      Allow(clip, {"duration", "loop", "cut", "pivot", "base", "setup", "bones", "events"});
      if (clip.contains("base"))
        ReadClip(name, WithBase(clip));
      else
        ReadClip(name, clip);  // not copied
    });
    // Last, because a role may name a clip, an event, a skin or a bone, and each of these must be
    // known by then.
    ForEach("roles", [&](const std::string& role, const Json& names) { ReadRole(result_->roles[role], names); });
    return result_;
  }

 private:
  template <class F>
  void ForEach(const char* section, F read) {
    for (const auto& [name, content] : Section(json_, section).items())
      In(std::string(section) + "." + name, [&] { read(name, content); });
  }

  // ---- parts ----
  int PartOf(const std::string& reference) {
    if (reference.empty()) return Clip::kHidden;
    // A reference with ".svg" in it is a path below art/; any other is an id in the skeleton's own
    // drawing, so "arm" becomes "art/", the drawing's name and "#arm".
    const auto path = kArt + (reference.find(".svg") == std::string::npos ? art_ + "#" + reference : reference);
    const auto found = partIndices_.find(path);
    // Each path gets one index, however often it is named, so that parts can be compared by index.
    if (found != partIndices_.end()) return found->second;
    result_->parts.emplace_back(path);
    return partIndices_[path] = static_cast<int>(result_->parts.size()) - 1;
  }
  int PartIn(const Json& entry) {
    return PartOf(entry.is_string() ? entry.get<std::string>() : entry.at("part").get<std::string>());
  }

  // ---- bones ----
  void AddBone(std::size_t index, Skeleton::Bone bone, std::string parent) {
    const auto at = static_cast<std::ptrdiff_t>(index);
    result_->bones.insert(result_->bones.begin() + at, std::move(bone));
    // Both lists are inserted into at the same place, so they stay in step. An insertion shifts
    // the indices behind it, which is why parents remain names until all bones are there.
    parents_.insert(parents_.begin() + at, std::move(parent));
  }
  int BoneOf(const std::string& name) const {
    const int bone = result_->FindBone(name);
    // "root" is refused as well unless a bone has that name, so callers that accept it test for it
    // beforehand.
    if (bone == Skeleton::kRoot) throw std::runtime_error("no bone is called \"" + name + "\"");
    return bone;
  }
  Skeleton::Bone& BoneAt(int index) { return result_->bones[static_cast<std::size_t>(index)]; }

  // Names that the drawing lacks. Parent and pivot come from their part's own file unless given. Those
  // that belong to a skin or a clip are hidden without it.
  void AddExtraBones(const Json& setup, bool isShown) {
    for (const auto& [name, entry] : setup.items())
      if (name != "root" && result_->FindBone(name) == Skeleton::kRoot)
        In(name, [&] { AddExtraBone(name, entry.is_object() ? entry : Json{{"part", entry}}, isShown); });
  }
  void AddExtraBone(const std::string& name, const Json& fields, bool isShown) {
    const int part = PartOf(fields.value("part", ""));
    // A bone that starts hidden still takes its pivot and parent from the part it names.
    Skeleton::Bone bone{.name = name, .part = isShown ? part : Clip::kHidden};
    std::string parent;
    if (part != Clip::kHidden) {
      const auto& path = result_->parts[static_cast<std::size_t>(part)].Path();
      const auto hash = path.find('#');
      // A reference to a whole file has no "#" and so brings neither pivot nor parent.
      if (hash != std::string::npos) {
        const auto* source = Asset<Drawing>(path.substr(0, hash))->Find(path.substr(hash + 1));
        bone.pivot = source->pivot;
        parent = source->parent;
      }
    }
    if (fields.contains("pivot")) bone.pivot = PointOf(fields["pivot"]);
    if (fields.contains("at")) {
      // The shift needs the old pivot, so it is computed before that is replaced. A pivot of [10,
      // 20] and an "at" of [30, 25] become (10, -20) and (30, -25), which gives a shift of (20,
      // -5).
      bone.shift = PointOf(fields["at"]) - bone.pivot;
      bone.pivot = PointOf(fields["at"]);
    }
    const auto after = fields.value("after", "");
    // Without "after" the bone goes to the end, with "first" to the front, else right behind the
    // named bone, which must have been added already.
    const auto index = after.empty()      ? result_->bones.size()
                       : after == "first" ? 0
                                          : static_cast<std::size_t>(BoneOf(after)) + 1;
    // A parent given in the fields wins over the one from the drawing.
    AddBone(index, std::move(bone), fields.value("parent", parent));
  }
  // Turns parent names into indices, then lists the bones so that each comes after its parent. No
  // bone may be inserted after this.
  void LinkParents() {
    auto& bones = result_->bones;
    for (std::size_t i = 0; i < bones.size(); ++i)
      if (!parents_[i].empty() && parents_[i] != "root")
        In("the parent of " + bones[i].name, [&] { bones[i].parent = BoneOf(parents_[i]); });
    std::vector<bool> placed(bones.size());
    // Each round places the bones whose parent is placed already. If 0 hangs on 2, 1 on 0 and 2 on
    // the root, the first round places 2 and the second 0 and 1.
    while (result_->parentsFirst.size() < bones.size()) {
      const auto before = result_->parentsFirst.size();
      for (std::size_t i = 0; i < bones.size(); ++i) {
        if (placed[i] || (bones[i].parent != Skeleton::kRoot && !placed[static_cast<std::size_t>(bones[i].parent)]))
          continue;
        placed[i] = true;
        result_->parentsFirst.push_back(static_cast<int>(i));
      }
      // A round that places nothing can never be followed by a better one, so the remaining bones
      // form a circle or hang on one.
      if (result_->parentsFirst.size() == before) throw std::runtime_error("bones hang on each other in a circle");
    }
  }

  // Fields that are absent leave the pose as it was, which lets a clip start from the setup's
  // pose. The keys about placement are allowed here but read elsewhere.
  static void ReadPose(const Json& fields, BonePose& pose) {
    Allow(fields, {"rotate", "move", "scale", "alpha", "part", "parent", "pivot", "at", "after"});
    if (fields.contains("rotate")) pose.angle = AngleOf(fields["rotate"]);
    if (fields.contains("move")) pose.move = PointOf(fields["move"]);
    if (fields.contains("scale")) pose.scale = ScaleOf(fields["scale"]);
    if (fields.contains("alpha")) pose.alpha = fields["alpha"].get<float>();
  }
  void ReadSetup(const Json& setup) {
    for (const auto& [name, entry] : setup.items())
      In(name, [&] {
        auto& bone = BoneAt(BoneOf(name));
        ReadPose(entry, bone.pose);
        if (entry.contains("part")) bone.part = PartIn(entry);
      });
  }
  void ReadSkin(const std::string& name, const Json& skin) {
    auto& parts = result_->skins[name];
    // Each skin holds a part for every bone, starting from the setup's, and its entries then
    // replace single ones.
    for (const auto& bone : result_->bones) parts.push_back(bone.part);
    for (const auto& [bone, entry] : skin.items())
      In(bone, [&] { parts[static_cast<std::size_t>(BoneOf(bone))] = PartIn(entry); });
  }

  // ---- clips ----
  // A clip may take over another one's setup and tracks, except those it has itself.
  Json WithBase(const Json& clip, std::size_t depth = 0) const {
    if (!clip.contains("base")) return clip;
    // Without a circle no chain of bases can be longer than the number of clips.
    if (depth > json_.at("clips").size()) throw std::runtime_error("the clip is its own base");
    Json merged = WithBase(json_.at("clips").at(clip.at("base").get<std::string>()), depth + 1);
    // Events are not inherited; the clip brings its own or has none.
    merged.erase("events");
    for (const auto& [key, value] : clip.items()) {
      if (key != "setup" && key != "bones") {
        // Everything but setup and bones is replaced whole, the duration for example.
        merged[key] = value;
        continue;
      }
      for (const auto& [bone, fields] : value.items())
        for (const auto& [field, content] : fields.items()) {
          // Merged field by field: if the base has tracks for an arm's "rotate" and "move" and the
          // clip gives only "rotate", the base's "move" stays.
          merged[key][bone][field] = content;
          // A field set in the setup removes the merged track of the same name, so an inherited
          // "rotate" track gives way to a fixed angle.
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
    if (clip.duration <= 0) throw std::runtime_error("the duration must be positive");
    // Keyed by bone, so that setup and channels of one bone meet in one entry and the clip's list
    // comes out in order of index.
    std::map<int, Clip::BoneTracks> bones;
    const auto tracksOf = [&](const std::string& boneName) -> Clip::BoneTracks& {
      const int bone = boneName == "root" ? Skeleton::kRoot : BoneOf(boneName);
      const auto [found, isNew] = bones.try_emplace(bone, Clip::BoneTracks{.bone = bone});
      // A bone the clip touches starts from its setup pose, so fields the clip leaves out keep
      // those values. The root has no bone to take one from.
      if (isNew && bone != Skeleton::kRoot) found->second.pose = BoneAt(bone).pose;
      return found->second;
    };
    for (const auto& [bone, fields] : Section(json, "setup").items())
      In(bone, [&] {
        auto& tracks = tracksOf(bone);
        ReadPose(fields, tracks.pose);
        if (fields.contains("part")) tracks.startPart = PartIn(fields);
      });
    for (const auto& [bone, channels] : Section(json, "bones").items())
      for (const auto& [channel, keys] : channels.items())
        In(bone + "." + channel, [&] { ReadTrack(channel, keys, tracksOf(bone), clip.duration); });
    for (auto& [bone, tracks] : bones) clip.bones.push_back(std::move(tracks));

    for (const auto& event : Section(json, "events")) {
      clip.events.push_back({event.at(0).get<float>(), event.at(1).get<std::string>()});
      CheckTime(clip.events.back().time, clip.duration);
    }
    // Events may be written in any order, unlike keys; those at the same time keep the order in
    // which they were written.
    std::ranges::stable_sort(clip.events, {}, &Clip::Event::time);
    result_->clips.emplace(name, std::move(clip));
  }

  static void CheckTime(float time, float duration) {
    // Both ends belong to the clip, so a key or event may lie exactly at 0 or at the duration.
    if (time < 0 || time > duration) throw std::runtime_error(fmt::format("{} s lies outside the clip", time));
  }
  template <class T, class F>
  static void ReadKeys(const Json& keys, std::size_t values, float duration, Clip::Track<T>& track, F read) {
    for (const auto& key : keys) {
      const float time = key.at(0).get<float>();
      CheckTime(time, duration);
      // Equal times are allowed, which makes a jump possible.
      if (!track.keys.empty() && time < track.keys.back().time)
        throw std::runtime_error("keys must be in order of time");
      Ease ease = Ease::linear;
      // The ease is optional and follows the values: with two values, [0.5, 3, 4, "quadOut"] has
      // four entries, more than three, and names its ease at index 3.
      if (key.size() > values + 1) {
        const auto named = ValueOf<Ease>(key.at(values + 1).template get<std::string>());
        if (!named) throw std::runtime_error("no ease is called " + key.at(values + 1).dump());
        ease = *named;
      }
      track.keys.push_back({time, read(key), ease});
    }
    if (track.keys.empty()) throw std::runtime_error("a track needs keys");
  }
  void ReadTrack(const std::string& channel, const Json& keys, Clip::BoneTracks& tracks, float duration) {
    // Packs the two values behind the time into an array of their own, the form PointOf and
    // ScaleOf read.
    const auto pair = [](const Json& key) { return Json::array({key.at(1), key.at(2)}); };
    if (channel == "rotate") {
      ReadKeys(keys, 1, duration, tracks.angle, [](const Json& key) { return AngleOf(key.at(1)); });
    } else if (channel == "alpha") {
      ReadKeys(keys, 1, duration, tracks.alpha, [](const Json& key) { return key.at(1).get<float>(); });
    } else if (channel == "move") {
      ReadKeys(keys, 2, duration, tracks.move, [&](const Json& key) { return PointOf(pair(key)); });
    } else if (channel == "scale") {
      ReadKeys(keys, 2, duration, tracks.scale, [&](const Json& key) { return ScaleOf(pair(key)); });
    } else if (channel == "part" && tracks.bone != Skeleton::kRoot) {
      ReadKeys(keys, 1, duration, tracks.part, [&](const Json& key) {
        const int part = PartIn(key.at(1));
        // A key naming the bone's own setup part is stored as kBySkin instead of that part's
        // index; hidden stays hidden even if the setup hides the bone too.
        return part != Clip::kHidden && part == BoneAt(tracks.bone).part ? Clip::kBySkin : part;
      });
    } else {
      throw std::runtime_error("there is no such channel");
    }
  }

  // ---- roles ----
  // A name, or a list of names or of such lists, which is told as one.
  void ReadRole(std::vector<std::string>& list, const Json& names) const {
    if (names.is_array()) {
      // Nested lists are flattened in order: ["a", ["b", "c"]] adds a, b and c.
      for (const auto& name : names) ReadRole(list, name);
      return;
    }
    const auto name = names.get<std::string>();
    const auto hasEvent = [&](const auto& clip) {
      return std::ranges::find(clip.second.events, name, &Clip::Event::name) != clip.second.events.end();
    };
    // A name is accepted if it fits at least one of the four kinds; which one it was is not
    // recorded.
    if (!result_->clips.contains(name) && !result_->skins.contains(name) &&
        result_->FindBone(name) == Skeleton::kRoot && std::ranges::none_of(result_->clips, hasEvent))
      throw std::runtime_error("no clip, event, bone or skin is called \"" + name + "\"");
    list.push_back(name);
  }

  Json json_;
  std::string art_;
  std::shared_ptr<Skeleton> result_ = std::make_shared<Skeleton>();
  std::vector<std::string> parents_;  // by bone
  std::map<std::string, int> partIndices_;
};
}  // namespace

std::shared_ptr<Skeleton> AssetLoader<Skeleton>::Load(const std::string& path) {
  const auto text = Files::ReadAsset(path);
  std::shared_ptr<Skeleton> skeleton;
  In(path, [&] { skeleton = ReadSkeleton(text); });
  return skeleton;
}
// Each call gets a new reader, as its part indices and parents belong to one result.
std::shared_ptr<Skeleton> ReadSkeleton(const std::string& json) { return SkeletonReader().Read(json); }

const Clip* Skeleton::FindClip(std::string_view name) const {
  const auto found = clips.find(name);
  return found == clips.end() ? nullptr : &found->second;
}
int Skeleton::FindBone(std::string_view name) const {
  const auto found = std::ranges::find(bones, name, &Bone::name);
  // The first bone of that name counts, and kRoot stands for none found.
  return found == bones.end() ? kRoot : static_cast<int>(found - bones.begin());
}
const std::vector<std::string>& Skeleton::Role(std::string_view role) const {
  // An unknown role gives this shared empty list, so the returned reference is valid in either
  // case.
  static const std::vector<std::string> none;
  const auto found = roles.find(role);
  return found == roles.end() ? none : found->second;
}
