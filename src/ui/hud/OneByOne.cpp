#include "ui/hud/OneByOne.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Effects.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "tutorial/TutorialManager.h"
#include "ui/hud/SocialNotificationView.h"

namespace qorv {

QORV_DESCRIBE(OneByOne) {
  QORV_FIELDS(m_buttons, m_marks, m_secondsBetween, m_untilLevel);
}

// Whoever owns a button or a badge goes on switching it: this one only looks after what is seen of them.
static void Show(SceneObject& a_object, bool a_isSeen) {
  FadeGroup* fade = a_object.Get<FadeGroup>();
  if (!fade && a_isSeen) return;
  if (!fade) fade = a_object.Add<FadeGroup>();
  fade->SetOpacity(a_isSeen ? 1 : 0);
  fade->SetInteractive(a_isSeen);
  fade->SetBlocksHits(a_isSeen);
}

static bool IsShown(const Ref<SceneObject>& a_button) {
  return a_button && a_button->Shown();
}

void OneByOne::OnLateFrame() {
  const TutorialManager* lessons = TutorialManager::HasInstance() ? TutorialManager::Instance() : nullptr;
  if (lessons && lessons->IsTutorialActive(lessons->FinalInitialTutorialID())) {
    m_isTaught = true;
    m_seconds = 0;
  } else if (m_isTaught && std::ranges::any_of(m_buttons, &IsShown)) {
    m_seconds += Clock::Step();
  }
  if (m_isTaught && IsGrown()) {
    ShowAll();
  } else if (m_isTaught) {
    ShowButtons();
  }
  ShowMarks();
}

bool OneByOne::IsGrown() const {
  const PlayerData* player = PlayerData::Current();
  return player && player->Town->XP->Level() >= m_untilLevel;
}

void OneByOne::ShowAll() {
  for (const Ref<SceneObject>& button : m_buttons) {
    if (!button) continue;
    Show(*button, true);
    button->SetLocalScale(Vector3::One);
  }
  m_isTaught = false;
}

bool OneByOne::IsToCome(size_t a_button) const {
  return m_isTaught && m_seconds <= m_secondsBetween * static_cast<float>(a_button);
}

void OneByOne::ShowButtons() {
  constexpr float c_grows = 0.3F;  // seconds
  for (size_t i = 0; i < m_buttons.size(); ++i) {
    if (!m_buttons[i]) continue;
    Show(*m_buttons[i], !IsToCome(i));
    const float age = m_seconds - m_secondsBetween * static_cast<float>(i);
    if (age < 0 || age - Clock::Step() > c_grows) continue;
    const float size = std::min(age / c_grows, 1.0F);
    m_buttons[i]->SetLocalScale({size, size, 1});
  }
  m_isTaught = m_seconds <= m_secondsBetween * static_cast<float>(m_buttons.size());
}

// Two who begin together would wait for each other.
static bool IsOfPerson(const SceneObject& a_mark) {
  const auto* social = a_mark.Get<SocialNotificationView>();
  return social && social->IsOfPerson();
}

void OneByOne::ShowMarks() {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  const int32_t level = player->Town->XP->Level();
  int32_t room = level < m_untilLevel ? std::max(level - 1, 1) : static_cast<int32_t>(m_marks.size());
  const auto hasButton = [&](const SceneObject& a_mark) {
    for (size_t i = 0; i < m_buttons.size(); ++i) {
      if (m_buttons[i] && a_mark.IsInside(m_buttons[i].Get())) return !IsToCome(i);
    }
    return true;
  };
  for (const Ref<SceneObject>& mark : m_marks) {
    if (!mark || !mark->Shown() || !hasButton(*mark)) continue;
    Show(*mark, IsOfPerson(*mark) || room-- > 0);
  }
}

}  // namespace qorv
