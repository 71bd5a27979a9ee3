// A set of sounds that comes with a piece of content: groups, the buses they use, what songs do meanwhile, playlists.
// A bank in the scene makes all of its groups at once. One that stays a template is asked for single groups.
#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/Playlists.h"
#include "engine/sound/SoundMixer.h"

namespace qorv {

class MixerBank final : public Component {
  QORV_TYPE(MixerBank, Component)
 public:
  struct Bus {
    QORV_STRUCT(Bus)
    std::string name;
    float volume = 1;
    bool existedBefore = false;  // known once CreateBuses ran
    bool operator==(const Bus&) const = default;
  };
  struct Ducked {
    QORV_STRUCT(Ducked)
    std::string group;
    float riseStart = 0.5f;  // share of the sound after which songs begin to rise again
    float share = 0.5f;      // of the songs' volume meanwhile
    bool operator==(const Ducked&) const = default;
  };

  std::vector<MixerGroupData> groups;
  std::vector<Bus> buses;
  std::vector<Ducked> ducked;
  std::vector<Ref<Playlist>> playlists;
  bool removesGroups = true;  // when it leaves the scene

  void CreateBuses();
  // None when there is no such group here.
  Ref<MixerGroup> CreateGroup(std::string_view a_name);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::vector<Ref<MixerGroup>> m_created;
};

}  // namespace qorv
