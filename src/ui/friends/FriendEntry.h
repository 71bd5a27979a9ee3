// A row in the lists of FriendsUI: a player's name, picture, rank and last activity, with buttons that depend on the
// list. Updates itself when QorvFriendManager has loaded more data about the player.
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

  // Hides the row if the player has no valid name.
  void Init(FriendsUI* a_screen, IAuthUser* a_user, FriendType a_type);
  void SetFriendType(FriendType a_type);
  void Refresh();
  void ShowRemoveButton(bool a_isEditing);
  void SetAsFriend();  // removes the marks of close and best friends
  void SetAsCloseFriend(int32_t a_medals);
  void SetAsBestFriend();
  QorvFriendData* FriendData() const { return m_data.Get(); }  // may be null

  // Returns an empty string after two weeks without activity.
  static std::string GetLastTimeOnline(DateTime a_time);

  // --- Buttons ---
  void ShowPlayerProfileClicked();
  void VisitTownButtonClicked();
  void AddFriendButtonClicked();
  void RemoveFriendButtonClicked();
  void OnUnblockButtonClicked();

 private:
  void FriendDataUpdated();
  void DisplayImage(const Ref<Texture>& a_picture);

  // Set by the .tree file.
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
  Ref<SceneObject> m_blockButtonObject;  // the button that unblocks the player
  Ref<Picture> m_backgroundImage;
  Ref<Sprite> m_blockedBackground;
  Ref<SceneObject> m_loadingSpinner;
  std::vector<Ref<Picture>> m_medalIcons;  // each is inside a holder object, which is cloned for further medals
  Ref<SceneObject> m_bestFriendGO;
  Ref<Picture> m_closeFriendBorderIcon;
  Color m_closeFriendColor;
  Color m_bestFriendColor;
  Ref<Sprite> m_normalMedalSprite;

  Color m_friendColor;  // original colour of m_closeFriendBorderIcon
  Ref<QorvFriendData> m_data;
  FriendType m_friendType = FriendType::Friend;
  bool m_isEditing = false;
  FriendsUI* m_parent = nullptr;  // may be null
};
QORV_ENUM(FriendEntry::FriendType)

}  // namespace qorv
