// What the options screen sets. Nothing is kept here: volumes belong to the sound, the player's choices to his record
// on the server, the language to the texts.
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
  static constexpr const char* c_contactUsURL = "https://support.invalid/contact";
  static const std::vector<std::string> QorvSupportedLocales;

  std::string TownName() const;
  bool HasNameChangeLeft() const;

  // There is no such mode yet.
  bool LowPowerMode() const { return false; }
  void SetLowPowerMode(bool /*a_isOn*/) {}

  // Without sound nothing changes, and they read as silence.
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
  // On: the player sees first what it means.
  void SetPNEnabled(bool a_enabled);

  std::string CurrentLocaleName() const;
  LocIsoCode CurrentLocIsoCode() const;
  bool TryChangeLocale(const LocIsoCode& a_code);
  std::vector<LocIsoCode> GetSupportedLocales() const;
  static const Culture* GetInfoFromLocIsoCode(const LocIsoCode& a_code);  // none for one that nobody knows

  void OpenContactUsUrl() const;
};

}  // namespace qorv
