#include "ui/guild/GuildSafeEventEntry.h"

#include "engine/routines/Routine.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildSafe.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/guild/GuildSafeView.h"

namespace qorv {

QORV_DESCRIBE(GuildSafeEventEntry) {
  QORV_FIELDS(m_timeRemainingText, m_guildSafeEventFloatText);
  QORV_METHODS(OnClicked);
}

GuildSafeEventEntry::GuildSafeEventEntry() = default;
GuildSafeEventEntry::~GuildSafeEventEntry() = default;

void GuildSafeEventEntry::OnEnabled() {
  Start(UpdateTimeCR());
}
Routine GuildSafeEventEntry::UpdateTimeCR() {
  while (true) {
    UpdateTime();
    co_await Seconds(1);
  }
}
void GuildSafeEventEntry::UpdateTime() {
  if (!m_timeRemainingText) return;
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const GuildSafePackage* safes = guilds ? guilds->GuildSafeInfo() : nullptr;
  if (!safes || !safes->GuildSafe) return m_timeRemainingText->SetText("");
  LocSettings::Current().FormatWithTime(m_timeRemainingText, GuildSafeView::DisplayedTimeRemaining(*safes->GuildSafe));
}

void GuildSafeEventEntry::OnClicked() {
  HUDFloatyTxt::EmitFloatyTextFromObject(m_guildSafeEventFloatText, &Owner(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

}  // namespace qorv
