#include "ui/friends/PlayerAvatarSelectionView.h"

#include <memory>

#include "client/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/providers/SocialUser.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(PlayerAvatarSelectionView) {
  QORV_FIELDS(m_avatarViewTemplateGO, m_entryList, m_scrollRect);
  QORV_METHODS(OnSelectButtonClicked, Close);
}
QORV_DESCRIBE(PlayerAvatarSelectionView::AvatarCullNodeData) {
  type.In<PlayerAvatarSelectionView>();
}

Event<AvatarData*> PlayerAvatarSelectionView::OnPlayerAvatarSelected;

static Ref<PlayerAvatarSelectionView>& Open() {
  static Ref<PlayerAvatarSelectionView>& open = *new Ref<PlayerAvatarSelectionView>;
  return open;
}
PlayerAvatarSelectionView* PlayerAvatarSelectionView::Instance() {
  return Open().Get();
}

PlayerAvatarSelectionView::PlayerAvatarSelectionView() = default;
PlayerAvatarSelectionView::~PlayerAvatarSelectionView() = default;

void PlayerAvatarSelectionView::OnCreated() {
  Open() = this;
  if (m_avatarViewTemplateGO) m_entryPool = New<CullGameObjectPool>(m_avatarViewTemplateGO, &Owner());
}
void PlayerAvatarSelectionView::OnEnabled() {
  if (!std::exchange(m_isRequested, true)) {
    PlayerHandle::GetAvatarImages(false, [self = Ref(this)](const PlayerHandle::AvatarImages& a_images) {
      if (self) self->Start(self->CreateAvatars(a_images));
    });
  }
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
}
void PlayerAvatarSelectionView::OnDestroyed() {
  if (Open() == this) Open() = nullptr;
  if (m_entryPool) m_entryPool->Clear();
  m_entries.clear();
}
void PlayerAvatarSelectionView::CloseUI(bool /*a_force*/) {
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
  Destroy(&Owner());
}

// --- List ---

void PlayerAvatarSelectionView::AddAvatar(const std::string& a_key, const std::string& a_url) {
  if (m_entries.contains(a_key) || !m_entryList || !m_entryPool) return;
  const auto node = New<AvatarCullNodeData>(New<AvatarData>(a_key, a_url), m_entryPool);
  m_entries[a_key] = node;
  m_entryList->AddCullNode(node);
}

Routine PlayerAvatarSelectionView::CreateAvatars(PlayerHandle::AvatarImages a_images) {
  co_await NextFrame();
  const Ref<LocalClientUser> user = QorvUserManager::LocalClientUser();
  for (int32_t i = 0; i < NUM_AUTHENTICATORS && user; ++i) {
    const auto provider = static_cast<AuthenProvider>(i);
    const auto answer = std::make_shared<std::optional<bool>>();
    const auto params = New<SocialUser::ImageLoadParams>(SocialUser::ImageSize::Normal);
    const std::function<void(bool)> onLoaded = [answer](bool a_isLoaded) { *answer = a_isLoaded; };
    user->LoadAccountImage(provider, params, onLoaded);
    co_await While([&answer] { return !*answer; });
    const PlayerHandle* handle = user->playerHandle();
    const bool isBanned = handle && handle->GetAvatarStatus(provider) == PlayerHandle::AvatarStatus::Banned;
    if (**answer && !isBanned) {
      AddAvatar(Enum_Extension::GetDescription(provider), handle ? handle->GetAvatarURL(provider) : "");
    }
  }
  for (const auto& [key, url] : a_images) {
    AddAvatar(key, url);
    co_await NextFrame();
  }
}

void PlayerAvatarSelectionView::ScrollToTop() {
  if (m_scrollRect && m_scrollRect->Content()) m_scrollRect->SetPositionX(1);
}

void PlayerAvatarSelectionView::AvatarIconSelected(PlayerAvatarView* a_view) {
  if (m_currentSelection) m_currentSelection->SetSelected(false);
  m_currentSelection = a_view;
  a_view->SetSelected(true);
  m_currentAvatarSelection = a_view->AvatarData();
}
void PlayerAvatarSelectionView::OnSelectButtonClicked() {
  if (m_currentAvatarSelection) OnPlayerAvatarSelected.Raise(m_currentAvatarSelection.Get());
  CloseUI(false);
}

// --- AvatarCullNodeData ---

using Node = PlayerAvatarSelectionView::AvatarCullNodeData;

Node::AvatarCullNodeData(Ref<AvatarData> a_data, Ref<CullGameObjectPool> a_pool)
    : PoolCullNodeData(std::move(a_pool)), m_data(std::move(a_data)) {}
Node::~AvatarCullNodeData() = default;

void Node::GetPoolInstance() {
  PoolCullNodeData::GetPoolInstance();
  m_entry = m_instance ? m_instance->Get<PlayerAvatarView>() : nullptr;
  PlayerAvatarSelectionView* list = Instance();
  if (!m_entry || !list) return;
  const bool isSelected = list->Selection() == m_data.Get();
  m_entry->UpdateView(m_data, isSelected);
  if (isSelected) list->AvatarIconSelected(m_entry.Get());
  m_entry->del_OnClicked.Add(list, &PlayerAvatarSelectionView::AvatarIconSelected);
}
void Node::ReleasePoolInstance() {
  if (m_entry) {
    m_entry->Clear();
    m_entry->del_OnClicked.Clear();
  }
  m_entry = nullptr;
  PoolCullNodeData::ReleasePoolInstance();
}

}  // namespace qorv
