// Refers to a sound by name. Used for fields of components and effects. An empty name plays nothing.
//
//   Ref<GlobalSoundGroup> m_openSound;       // set by the .tree file
//   if (m_openSound) m_openSound->Play(this);
#pragma once

#include "client/sound/ClipFinishedCallback.h"
#include "foundation/Ref.h"

namespace qorv {

class Component;

class SoundGroup : public Object {
  QORV_TYPE(SoundGroup, Object)
 public:
  SoundGroup() = default;
  explicit SoundGroup(std::string a_group) : m_soundGroup(std::move(a_group)) {}

  const std::string& GroupName() const { return m_soundGroup; }
  virtual int32_t BankID() const { return 0; }  // template id; 0: the global bank
  virtual float GetLength() const;              // seconds; 0: unknown

  // Without an object, the sound is played at full volume independent of the listener. If a_host or a_object is null,
  // nothing is played.
  void Play(ClipFinishedCallback a_callback = nullptr) const;
  void Play(const Component* a_host, ClipFinishedCallback a_callback = nullptr) const;
  void Play(SceneObject* a_object, ClipFinishedCallback a_callback = nullptr) const;
  void Stop(const Component* a_host, float a_fadeTimeInSecs) const;
  void Stop(SceneObject* a_object, float a_fadeTimeInSecs) const;

 protected:
  // Set by the .tree file.
  std::string m_soundGroup;
};

class GenericSoundGroup final : public SoundGroup {
  QORV_TYPE(GenericSoundGroup, SoundGroup)
 public:
  using SoundGroup::SoundGroup;
};

// A sound of the global bank, which is always loaded.
class GlobalSoundGroup final : public SoundGroup {
  QORV_TYPE(GlobalSoundGroup, SoundGroup)
 public:
  using SoundGroup::SoundGroup;
};

// A sound of a bank that is loaded on demand.
class SpecificSoundGroup final : public SoundGroup {
  QORV_TYPE(SpecificSoundGroup, SoundGroup)
 public:
  SpecificSoundGroup() = default;
  SpecificSoundGroup(std::string a_group, int32_t a_bank) : SoundGroup(std::move(a_group)), m_soundBank(a_bank) {}

  int32_t BankID() const override { return m_soundBank; }
  float GetLength() const override;
  void Preload() const;

 private:
  // Set by the .tree file.
  int32_t m_soundBank = 0;
};

}  // namespace qorv
