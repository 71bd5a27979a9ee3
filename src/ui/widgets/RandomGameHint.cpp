/*
 * Takes a random tip from the screen settings and writes it into m_loadingText; SetRandomTip is
 * public, so the tip can also be changed while the object stays active.
 */
#include "ui/widgets/RandomGameHint.h"

#include "engine/animation/Animator.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "platform/scene/Control_Extensions.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"

namespace qorv {

QORV_DESCRIBE(RandomGameHint) {
  QORV_FIELDS(m_animator, m_loadingText);
}

RandomGameHint::RandomGameHint() = default;
RandomGameHint::~RandomGameHint() = default;

void RandomGameHint::SetRandomTip() {
  Text_Extension::SetText(m_loadingText, GameSettings::Screens().GetRandomLoadingScreenTip());
}

}  // namespace qorv
