// Plays ambient sounds at its position, such as wind or a hammer. One sound plays continuously, others at random
// intervals.
//
// If m_autoManaged is set, only one emitter at a time plays the sounds at intervals. The manager chooses it:
// NearestSoundEmitterManager takes the emitter that is nearest to the listener.
#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "client/sound/SoundGroup.h"
#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class AmbientSoundEmitter final : public Component {
  QORV_TYPE(AmbientSoundEmitter, Component)
 public:
  static constexpr float c_minimumDelayRange = 2;  // seconds

  // Seconds between two of the sounds that play at intervals.
  float AmbientMinimumDelay() const { return m_minimumRepeatDelay; }
  void SetAmbientMinimumDelay(float a_seconds) { m_minimumRepeatDelay = std::max(a_seconds, 0.0f); }
  float AmbientMaximumDelay() const { return m_maximumRepeatDelay; }
  void SetAmbientMaximumDelay(float a_seconds) { m_maximumRepeatDelay = std::max(a_seconds, 0.0f); }
  float AmbientVolume() const { return m_ambientVolume; }
  void SetAmbientVolume(float a_volume) { m_ambientVolume = std::clamp(a_volume, 0.0f, 1.0f); }
  float OneOffVolume() const { return m_oneOffSoundVolume; }
  void SetOneOffVolume(float a_volume) { m_oneOffSoundVolume = std::clamp(a_volume, 0.0f, 1.0f); }

  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  double GetNextSoundTime() const;
  int32_t ChooseSound() const;

  // Set by the .tree file.
  float m_minimumRepeatDelay = 2;
  float m_maximumRepeatDelay = 10;
  float m_ambientVolume = 1;
  Ref<SpecificSoundGroup> m_ambientSound;
  float m_oneOffSoundVolume = 1;
  std::vector<Ref<SpecificSoundGroup>> m_oneOffSounds;
  bool m_autoManaged = false;

  double m_nextSoundTime = 0;
  int32_t m_lastSoundIndex = -1;
};

class AmbientSoundEmitterManager : public MonoSingleton<AmbientSoundEmitterManager> {
  QORV_TYPE(AmbientSoundEmitterManager, MonoSingleton<AmbientSoundEmitterManager>)
 public:
  static LogSubSystem& SubSys;

  // Emitters are identified by the template id of their object. Emitters without an id are ignored.
  void AddEmitter(AmbientSoundEmitter* a_emitter);
  void RemoveEmitter(AmbientSoundEmitter* a_emitter);
  AmbientSoundEmitter* ActiveEmitter() const { return m_activeEmitter.Get(); }

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnFrame() override;

 protected:
  using Emitters = std::map<int32_t, Ref<AmbientSoundEmitter>>;

  virtual float ActivationDelay() const = 0;  // seconds of silence before another emitter becomes active
  virtual AmbientSoundEmitter* SelectEmitterToActivate() = 0;
  AmbientSoundEmitter* FindEmitter(int32_t a_emitterID) const;
  const Emitters& AllEmitters() const { return m_emitters; }

 private:
  Routine ActivateCR();

  Emitters m_emitters;
  Ref<AmbientSoundEmitter> m_activeEmitter;
  Ref<AmbientSoundEmitter> m_nextEmitter;
  Ref<AmbientSoundEmitter> m_prevEmitter;
  RoutineHandle m_pendingActivation;
};

class NearestSoundEmitterManager final : public AmbientSoundEmitterManager {
  QORV_TYPE(NearestSoundEmitterManager, AmbientSoundEmitterManager)
 protected:
  float ActivationDelay() const override { return 1; }
  AmbientSoundEmitter* SelectEmitterToActivate() override;
};

}  // namespace qorv
