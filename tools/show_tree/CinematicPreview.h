// Plays a cinematic in the town of the point that uses it, as in the game.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class CinematicStage;
class POIData;
class ScreenGame;
class TownInstance;

class CinematicPreview {
 public:
  // Returns the address of a cinematic, given by its name such as "FortressIntro" or by the path of its file. Empty if
  // the argument is a tree.
  static std::optional<std::string> AddressOf(std::string a_name, const std::string& a_content);

  // Loads the town. Returns false if there is no such cinematic.
  bool Load(const ScreenGame& a_game, const std::string& a_address);
  void Play();
  bool IsPlaying() const { return m_isPlaying; }
  static void CloseSpeech();

 private:
  int32_t m_id = 0;
  Ref<POIData> m_point;
  Ref<TownInstance> m_town;
  Ref<CinematicStage> m_stage;
  bool m_isPlaying = false;
};

}  // namespace qorv
