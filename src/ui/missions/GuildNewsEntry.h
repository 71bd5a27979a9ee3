// Newspaper entry for the guild. Depending on its type, it shows the guild's safe, the player's own guild safe, a
// reminder to request tokens, or an invitation to join a guild.
#pragma once

#include "engine/routines/Routine.h"
#include "ui/missions/NewspaperEntry.h"

namespace qorv {

class GuildSafe;
class GuildSafePackage;
class Label;
class Picture;

class GuildNewsEntry final : public NewspaperEntry {
  QORV_TYPE(GuildNewsEntry, NewspaperEntry)
 public:
  enum class EntryType : int32_t { GuildSafe, PlayerSafe, Donation, Join };

  GuildNewsEntry();
  ~GuildNewsEntry() override;

  bool Init() override;
  void OnClicked() override;
  bool SetupActiveGuildSafe();
  bool SetupPlayerGuildSafe();
  bool SetupDonations();
  bool SetupJoinGuild();
  void UpdateTime();

  void OnEnabled() override;

 private:
  const qorv::GuildSafe* RunningSafe() const;  // null if there is none or its time is over
  Routine UpdateTimeCR();

  // Set by the .tree file. Each may be null.
  GuildNewsEntry::EntryType m_entryType = EntryType::GuildSafe;
  Ref<Label> m_safeProgressTxt;
  Ref<Label> m_timeLeftTxt;
  Ref<Picture> m_progressBar;

  Ref<GuildSafePackage> m_guildSafePkg;
  RoutineHandle m_timeCR;
};
QORV_ENUM(GuildNewsEntry::EntryType)

}  // namespace qorv
