// A player in the lists of the friends screen: who he is, how he stands, and what one can do with him. It follows what
// the friend manager learns of him.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "services/friends/QorvFriendData.h"

namespace qorv {

class FriendsUI;
class Label;
class LocalizedText;
class Picture;
class RankIconPanel;
class Sprite;
class Texture;

class FriendEntry final : public Component {
  QORV_TYPE(FriendEntry, Component)
 public:
  enum class FriendType : int32_t { Friend, Recommended, Blocked, Pending };

  FriendEntry();
  ~FriendEntry() override;

  // Hides itself for somebody without a name.
  void Init(FriendsUI* a_screen, IAuthUser* a_user, FriendType a_type);
  void SetFriendType(FriendType a_type);
  void Refresh();
  void ShowRemoveButton(bool a_isEditing);
  void SetAsFriend();  // neither of those below any more
  void SetAsCloseFriend(int32_t a_medals);
  void SetAsBestFriend();
  QorvFriendData* FriendData() const { return m_data.Get(); }  // may be none

  // Empty for somebody who was away for two weeks.
  static std::string GetLastTimeOnline(DateTime a_time);

  // --- Its buttons ---
  void ShowPlayerProfileClicked();
  void VisitTownButtonClicked();
  void AddFriendButtonClicked();
  void RemoveFriendButtonClicked();
  void OnUnblockButtonClicked();

  void OnDestroyed() override;

 private:
  void FriendDataUpdated();
  void DisplayImage(const Ref<Texture>& a_picture);

  // Set in the tree.
  Ref<Picture> m_portrait;
  Ref<Label> m_townName;
  Ref<SceneObject> m_lastActivityGO;
  Ref<Label> m_lastActivityValue;
  Ref<Label> m_townLevel;
  Ref<RankIconPanel> m_rankView;
  Ref<LocalizedText> m_eloText;
  Ref<SceneObject> m_eloGO;
  Ref<SceneObject> m_visitTownButtonGO;
  Ref<SceneObject> m_addFriendButtonGO;
  Ref<SceneObject> m_removeButtonGO;
  Ref<SceneObject> m_blockButtonObject;  // ends the block
  Ref<Picture> m_backgroundImage;
  Ref<Sprite> m_blockedBackground;
  Ref<SceneObject> m_loadingSpinner;
  std::vector<Ref<Picture>> m_medalIcons;  // each in a holder of its own
  Ref<SceneObject> m_bestFriendGO;
  Ref<Picture> m_closeFriendBorderIcon;
  Color m_closeFriendColor;
  Color m_bestFriendColor;
  Ref<Sprite> m_normalMedalSprite;

  Color m_friendColor;  // of the border, as the tree has it
  Ref<QorvFriendData> m_data;
  FriendType m_friendType = FriendType::Friend;
  bool m_isEditing = false;
  FriendsUI* m_parent = nullptr;  // above it in the tree; may be none
};
QORV_ENUM(FriendEntry::FriendType)

}  // namespace qorv
