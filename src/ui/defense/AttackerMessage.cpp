#include "ui/defense/AttackerMessage.h"

#include <charconv>

#include "engine/screen/Label.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/math/CutToInt32.h"
#include "foundation/types/Value.h"
#include "localisation/LocalizationText.h"
#include "services/chat/QorvChat.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/world/PvPData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/ranks/PVPMessageSettings.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

AttackerMessage AttackerMessage::Of(const BattleRecordPvP& a_record) {
  AttackerMessage message;
  const std::string text = QorvChat::GetPVPMessage(a_record.m_guid, message.isPreGenerated);
  if (!message.isPreGenerated) {
    message.text = EscapeTags(text);
    return message;
  }
  int32_t id = -1;
  std::from_chars(text.data(), text.data() + text.size(), id);
  message.caption = GameSettings::PVPMessages().GetMessageFromId(id);
  return message;
}

int32_t AttackerMessage::ShownRating(const BattleRecordPvP& a_record) {
  return CutToInt32(a_record.m_attackerELO +
                    int64_t{GameSettings::Ranks().EloAmountRankMultiplier()} * a_record.m_attackerBand);
}

void AttackerMessage::ShowOn(const Ref<Label>& a_label) const {
  if (caption) {
    UIUtils::SetText(a_label, caption);
  } else {
    UIUtils::SetMadlibArgs(a_label, "TEXT", text, true);
  }
}

}  // namespace qorv
