#include "ui/hud/FirstMarks.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Effects.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"

namespace qorv {

QORV_DESCRIBE(FirstMarks) {
  QORV_FIELDS(m_marks, m_untilLevel);
}

// Whoever owns a badge goes on switching it: this one only looks after what is seen of them.
void FirstMarks::OnLateFrame() {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  const bool isNew = player->Town->XP->Level() < m_untilLevel;
  bool isTaken = false;
  for (const Ref<SceneObject>& mark : m_marks) {
    if (!mark || !mark->Shown()) continue;
    const bool isSeen = !isNew || !std::exchange(isTaken, true);
    FadeGroup* fade = mark->Get<FadeGroup>();
    if (!fade && !isSeen) fade = mark->Add<FadeGroup>();
    if (fade) fade->SetOpacity(isSeen ? 1 : 0);
  }
}

}  // namespace qorv
