// Reads and changes the settings of the options screen. Stores nothing itself: sound settings belong to AudioManager,
// the player's settings to PlayerInfoData, and the language to QVLocale.
#pragma once

#include <string>
#include <vector>

#include "localisation/LocIsoCode.h"
#include "platform/instances/Singleton.h"

namespace qorv {

struct Culture;

class GameOptionsManager final : public Singleton<GameOptionsManager> {
  QORV_TYPE(GameOptionsManager, Singleton<GameOptionsManager>)
 public:
  static const std::vector<std::string> QorvSupportedLocales;

  std::string TownName() const;
  bool HasNameChangeLeft() const;

  // Not supported.
  bool LowPowerMode() const { return false; }
  void SetLowPowerMode(bool /*a_isOn*/) {}

  // If there is no AudioManager, the setters do nothing, and the getters return muted and volume 0.
  bool MusicMuted() const;
  void SetMusicMuted(bool a_mute);
  float MusicVolume() const;
  void SetMusicVolume(float a_volume);
  bool MuteSound() const;
  void SetMuteSound(bool a_mute);
  float SoundVolume() const;
  void SetSoundVolume(float a_volume);

  bool ShowRecommendedUnits() const;
  void SetShowRecommendedUnits(bool a_show);
  bool PNEnabled() const;
  // When notifications are enabled, a popup explains them first.
  void SetPNEnabled(bool a_enabled);

  std::string CurrentLocaleName() const;
  LocIsoCode CurrentLocIsoCode() const;
  bool TryChangeLocale(const LocIsoCode& a_code);
  std::vector<LocIsoCode> GetSupportedLocales() const;
  static const Culture* GetInfoFromLocIsoCode(const LocIsoCode& a_code);  // null if the code is unknown

  void OpenContactUsUrl() const;  // does nothing if no address is configured
};

}  // namespace qorv
