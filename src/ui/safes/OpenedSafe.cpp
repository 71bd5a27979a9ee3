#include "ui/safes/OpenedSafe.h"

#include "assets/AssetCacher.h"
#include "client/sound/AnimationEventSoundBehavior.h"
#include "foundation/types/Describe.h"
#include "ui/safes/SafeVisual.h"

namespace qorv {

QORV_DESCRIBE(OpenedSafe) {}

OpenedSafe::OpenedSafe() = default;
OpenedSafe::~OpenedSafe() = default;

void OpenedSafe::Show(SafePrefabType a_type, const SafeModelSettings* a_models, Nodes a_nodes) {
  m_type = a_type;
  m_nodes = std::move(a_nodes);
  m_display = a_models ? a_models->GetSafeDisplayData(a_type) : nullptr;
  if (!m_display) return;
  RemoveModels();
  std::vector<int32_t> parts;
  for (const int32_t tid : {m_display->m_lockTID, m_display->m_doorTID, m_display->m_safeTID}) {
    if (tid != 0) parts.push_back(tid);
  }
  if (parts.empty()) return;
  const auto onLoaded = [self = Ref(this), a_type](int32_t a_tid, EngineObject* a_object, int, int) {
    if (a_object && self->m_type == a_type) self->AddModel(a_tid);
  };
  AssetCacher::Get().CacheAssetsAsync(parts, 1, nullptr, nullptr, onLoaded);
}

void OpenedSafe::AddModel(int32_t a_tid) {
  const Ref<SceneObject>& node = a_tid == m_display->m_safeTID   ? m_nodes.body
                                 : a_tid == m_display->m_lockTID ? m_nodes.lock
                                                                 : m_nodes.door;
  if (!node) return;
  auto* model = AssetCacher::Get().InstantiateComponent<SafeVisual>(a_tid, node.Get());
  if (model) m_models.emplace_back(model);
}

void OpenedSafe::RemoveModels() {
  for (const Ref<SafeVisual>& model : m_models) {
    if (model) Destroy(&model->Owner());
  }
  m_models.clear();
}

void OpenedSafe::Remove() {
  RemoveModels();
  m_type = SafePrefabType::NONE;
  m_display = nullptr;
}

void OpenedSafe::Pulse() const {
  for (const Ref<SafeVisual>& model : m_models) {
    if (model) model->Pulse();
  }
}
void OpenedSafe::Clear() const {
  for (const Ref<SafeVisual>& model : m_models) {
    if (model) model->Clear();
  }
}

void OpenedSafe::Play(Sound a_sound, AnimationEventSoundBehavior* a_player) const {
  if (!m_display || !a_player) return;
  const std::string& name = m_display->m_sounds.*a_sound;
  if (!name.empty()) a_player->TriggerAudioEvent(name);
}

}  // namespace qorv
