#include "client/sound/AmbientSoundEmitter.h"

#include <algorithm>

#include "client/sound/AudioManager.h"
#include "engine/content/TemplateObject.h"
#include "engine/sound/SoundComponents.h"
#include "foundation/logging/Log.h"
#include "foundation/math/Chance.h"
#include "foundation/time/Clock.h"

namespace qorv {

QORV_DESCRIBE(AmbientSoundEmitter) {
  QORV_FIELDS(m_minimumRepeatDelay, m_maximumRepeatDelay, m_ambientVolume, m_ambientSound, m_oneOffSoundVolume,
              m_oneOffSounds, m_autoManaged);
}
QORV_DESCRIBE(AmbientSoundEmitterManager) {}
QORV_DESCRIBE(NearestSoundEmitterManager) {}

double AmbientSoundEmitter::GetNextSoundTime() const {
  const float range = std::max(m_maximumRepeatDelay - m_minimumRepeatDelay, c_minimumDelayRange);
  return Clock::Game() + m_minimumRepeatDelay + Chance::Between(0, range);
}

void AmbientSoundEmitter::OnEnabled() {
  m_nextSoundTime = GetNextSoundTime();
  AudioManager* audio = AudioManager::Instance();
  if (!audio || !m_ambientSound) return;
  audio->Play(this, m_ambientSound->GroupName(), m_ambientSound->BankID(), m_ambientVolume);
}

void AmbientSoundEmitter::OnStarted() {
  AmbientSoundEmitterManager* manager = m_autoManaged ? AmbientSoundEmitterManager::Instance() : nullptr;
  if (manager) manager->AddEmitter(this);
}

void AmbientSoundEmitter::OnFrame() {
  if (m_oneOffSounds.empty() || Clock::Game() < m_nextSoundTime) return;
  m_nextSoundTime = GetNextSoundTime();
  // Skip this sound if another emitter is active.
  if (m_autoManaged &&
      (!AmbientSoundEmitterManager::HasInstance() || AmbientSoundEmitterManager::Instance()->ActiveEmitter() != this)) {
    return;
  }
  m_lastSoundIndex = ChooseSound();
  const Ref<SpecificSoundGroup>& sound = m_oneOffSounds[static_cast<size_t>(m_lastSoundIndex)];
  AudioManager* audio = AudioManager::Instance();
  if (sound && audio) audio->Play(this, sound->GroupName(), sound->BankID(), m_oneOffSoundVolume);
}

// Never returns the previous sound if there are others.
int32_t AmbientSoundEmitter::ChooseSound() const {
  const auto count = static_cast<int32_t>(m_oneOffSounds.size());
  if (count < 3) return (m_lastSoundIndex + 1) % count;
  int32_t chosen = m_lastSoundIndex;
  while (chosen == m_lastSoundIndex) chosen = Chance::Integer(0, count);
  return chosen;
}

void AmbientSoundEmitter::OnDisabled() {
  if (!AudioManager::HasInstance()) return;
  const auto stop = [&](const Ref<SpecificSoundGroup>& a_sound, float a_fade) {
    if (a_sound && !a_sound->GroupName().empty()) a_sound->Stop(this, a_fade);
  };
  if (m_lastSoundIndex >= 0 && m_lastSoundIndex < static_cast<int32_t>(m_oneOffSounds.size())) {
    stop(m_oneOffSounds[static_cast<size_t>(m_lastSoundIndex)], 1);
  }
  stop(m_ambientSound, 0.5f);
}

void AmbientSoundEmitter::OnDestroyed() {
  if (m_autoManaged && AmbientSoundEmitterManager::HasInstance()) {
    AmbientSoundEmitterManager::Instance()->RemoveEmitter(this);
  }
}

// --- AmbientSoundEmitterManager ---

LogSubSystem& AmbientSoundEmitterManager::SubSys = LogSubSystem::Create("AmbientSoundEmitter", LogLevel::All);

static int32_t IdOf(const AmbientSoundEmitter* a_emitter) {
  const TemplateID* id = a_emitter->Get<TemplateID>();
  return id ? id->TID() : 0;
}

void AmbientSoundEmitterManager::AddEmitter(AmbientSoundEmitter* a_emitter) {
  if (const int32_t id = IdOf(a_emitter)) m_emitters.insert_or_assign(id, a_emitter);
}
void AmbientSoundEmitterManager::RemoveEmitter(AmbientSoundEmitter* a_emitter) {
  m_emitters.erase(IdOf(a_emitter));
}
AmbientSoundEmitter* AmbientSoundEmitterManager::FindEmitter(int32_t a_emitterID) const {
  const auto found = m_emitters.find(a_emitterID);
  return found != m_emitters.end() ? found->second.Get() : nullptr;
}

void AmbientSoundEmitterManager::OnFrame() {
  if (m_emitters.size() < 2) {
    m_activeEmitter = m_emitters.empty() ? nullptr : m_emitters.begin()->second;
    return;
  }
  const Ref<AmbientSoundEmitter> wanted = SelectEmitterToActivate();
  if (!wanted) return;
  if (!m_activeEmitter && !m_nextEmitter) m_activeEmitter = wanted;
  if (wanted == m_activeEmitter || wanted == m_nextEmitter) return;
  if (wanted == m_prevEmitter) {
    m_activeEmitter = m_prevEmitter;
    m_nextEmitter = m_prevEmitter = nullptr;
    m_pendingActivation.Stop();
    m_pendingActivation = {};
    return;
  }
  if (!m_prevEmitter) m_prevEmitter = m_activeEmitter;
  m_nextEmitter = wanted;
  if (m_pendingActivation) return;
  m_activeEmitter = nullptr;
  m_pendingActivation = Start(ActivateCR());
}

Routine AmbientSoundEmitterManager::ActivateCR() {
  co_await Seconds(ActivationDelay());
  m_activeEmitter = m_nextEmitter;
  m_nextEmitter = m_prevEmitter = nullptr;
  m_pendingActivation = {};
}

AmbientSoundEmitter* NearestSoundEmitterManager::SelectEmitterToActivate() {
  const SoundListener* listener = SoundListener::Current();
  if (!listener) return nullptr;
  AmbientSoundEmitter* nearest = nullptr;
  float least = 0;
  for (const auto& [id, emitter] : AllEmitters()) {
    if (!emitter || !emitter->Running()) continue;
    const float distance = Distance(emitter->Owner().Position(), listener->Owner().Position());
    if (nearest && distance >= least) continue;
    nearest = emitter.Get();
    least = distance;
  }
  return nearest;
}

}  // namespace qorv
