// Plays a cinematic of the content as in the game, in the town of the point that names it.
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

class Film {
 public:
  // The address of the cinematic that an argument means: "FortressIntro", or the path of its file. None: it is a tree.
  static std::optional<std::string> AddressOf(std::string a_name, const std::string& a_content);

  // Loads the town; false when there is no such cinematic.
  bool Load(const ScreenGame& a_game, const std::string& a_address);
  void Play();
  bool IsPlaying() const { return m_plays; }
  static void GoOn();  // what is said now was read

 private:
  int32_t m_id = 0;
  Ref<POIData> m_point;
  Ref<TownInstance> m_town;
  Ref<CinematicStage> m_stage;
  bool m_plays = false;
};

}  // namespace qorv
