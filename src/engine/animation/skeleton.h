#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/animation/ease.h"
#include "engine/assets/asset.h"
#include "engine/math/affine.h"
#include "engine/render/texture.h"

// What a bone does besides standing still: about its pivot, in its parent's space.
struct BonePose {
  float angle = 0;
  Vec2 move;
  Vec2 scale{1, 1};
  float alpha = 1;  // passed down to what hangs on it
};

struct Clip {
  template <class T>
  struct Track {
    struct Key {
      float time;
      T value;
      Ease ease;  // shapes the way to this key
    };
    std::vector<Key> keys;
    // `hint` remembers where the last call ended; time mostly goes on from there.
    T At(float time, int& hint) const;
  };
  static constexpr int kHidden = -1;
  static constexpr int kBySkin = -2;  // what the skin gives the bone, else the bone's own part
  struct BoneTracks {
    int bone;
    BonePose pose;  // where nothing is keyed
    Track<float> angle, alpha;
    Track<Vec2> move, scale;
    Track<int> part;          // indices of Skeleton::parts, or one of those below
    int startPart = kBySkin;  // when the part is not keyed
  };
  struct Event {
    float time;
    std::string name;
  };
  std::string name;
  float duration = 0;
  bool loop = false;  // how it is meant; who plays it decides
  bool cut = false;   // begins with a blow or off the screen: no cross-fade
  Vec2 pivot;         // the root turns about it
  std::vector<BoneTracks> bones;
  std::vector<Event> events;  // in order of time
};

// A character of SVG parts with its clips: "art/clips/penguin.json". Coordinates are the drawing's,
// y up; `origin` lies on the character's position.
class Skeleton {
 public:
  struct Bone {
    std::string name;
    int parent = kRoot;
    Vec2 pivot;
    Vec2 shift;  // of every part it shows
    BonePose pose;
    int part = Clip::kHidden;
  };
  static constexpr int kRoot = -1;
  // What each bone shows while no clip says otherwise. "" is there in every skeleton.
  using Skins = std::map<std::string, std::vector<int>, std::less<>>;

  const Clip* FindClip(std::string_view name) const;
  int FindBone(std::string_view name) const;  // kRoot when there is none
  Vec2 PivotOf(int bone) const { return bone == kRoot ? origin : bones[static_cast<std::size_t>(bone)].pivot; }
  // The clips, events, bones or skins that a field of the game means; empty when the file names none.
  const std::vector<std::string>& Role(std::string_view role) const;

  Vec2 origin;
  std::string hangsOn;            // the bone of its host, for what characters wear
  std::vector<Bone> bones;        // in drawing order
  std::vector<int> parentsFirst;  // the same bones, in order of computing
  std::vector<Asset<Texture>> parts;
  Skins skins{{"", {}}};
  std::map<std::string, Clip, std::less<>> clips;
  std::map<std::string, std::vector<std::string>, std::less<>> roles;
};

// Everything is checked here; a std::runtime_error says what is wrong, and where.
std::shared_ptr<Skeleton> ReadSkeleton(const std::string& json);
template <>
struct AssetLoader<Skeleton> {
  static std::shared_ptr<Skeleton> Load(const std::string& path);
};

template <class T>
T Clip::Track<T>::At(float time, int& hint) const {
  const auto key = [&](int i) -> const Key& { return keys[static_cast<std::size_t>(i)]; };
  const int last = static_cast<int>(keys.size()) - 1;
  constexpr float kTolerance = 1e-6f;
  if (hint > last || key(hint).time > time + kTolerance) hint = 0;
  while (hint < last && key(hint + 1).time <= time + kTolerance) ++hint;
  if constexpr (std::is_same_v<T, int>) {
    return key(hint).value;
  } else {
    if (hint == last || key(hint).time > time) return key(hint).value;
    const Key &from = key(hint), &to = key(hint + 1);
    return Lerp(from.value, to.value, Eased(to.ease, (time - from.time) / (to.time - from.time)));
  }
}
