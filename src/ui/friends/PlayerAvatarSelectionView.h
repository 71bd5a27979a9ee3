// The list of pictures from which the player chooses an avatar. Pictures of linked accounts come first.
#pragma once

#include <map>

#include "client/input/IQorvUIFocus.h"
#include "services/friends/PlayerHandle.h"
#include "ui/friends/PlayerAvatarView.h"
#include "ui/widgets/CullToRect.h"

namespace qorv {

class ScrollView;

class PlayerAvatarSelectionView final : public Component, public IQorvUIFocus {
  QORV_TYPE(PlayerAvatarSelectionView, Component)
 public:
  // An entry of the list. Its view is taken from a pool while the entry is visible.
  class AvatarCullNodeData final : public PoolCullNodeData {
    QORV_TYPE(AvatarCullNodeData, PoolCullNodeData)
   public:
    AvatarCullNodeData(Ref<AvatarData> a_data, Ref<CullGameObjectPool> a_pool);
    ~AvatarCullNodeData() override;
    const Ref<AvatarData>& Data() const { return m_data; }

   protected:
    void GetPoolInstance() override;
    void ReleasePoolInstance() override;

   private:
    const Ref<AvatarData> m_data;
    Ref<PlayerAvatarView> m_entry;
  };

  PlayerAvatarSelectionView();
  ~PlayerAvatarSelectionView() override;
  static PlayerAvatarSelectionView* Instance();  // null if the list is not open
  static Event<AvatarData*> OnPlayerAvatarSelected;

  const AvatarData* Selection() const { return m_currentAvatarSelection.Get(); }  // null if nothing is selected
  void ScrollToTop();
  void AvatarIconSelected(PlayerAvatarView* a_view);
  void OnSelectButtonClicked();
  void CloseUI(bool a_force) override;
  void Close() { CloseUI(false); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  Routine CreateAvatars(PlayerHandle::AvatarImages a_images);
  void AddAvatar(const std::string& a_key, const std::string& a_url);

  // Set by the .tree file.
  Ref<SceneObject> m_avatarViewTemplateGO;
  Ref<CullToRect> m_entryList;
  Ref<ScrollView> m_scrollRect;

  bool m_isRequested = false;
  Ref<PlayerAvatarView> m_currentSelection;  // a pooled view, which may show a different avatar after scrolling
  Ref<AvatarData> m_currentAvatarSelection;
  std::map<std::string, Ref<AvatarCullNodeData>> m_entries;
  Ref<CullGameObjectPool> m_entryPool;
};

}  // namespace qorv
