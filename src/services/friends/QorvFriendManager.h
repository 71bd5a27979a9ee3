// What the game knows of other players beside who they are (rank, rating, level of the town), their gifts, and the way
// to their towns. Who is a friend stands in the LocalPlayerHandle.
#pragma once

#include <vector>

#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvFriendData.h"

namespace qorv {

class PvPTargetData;
class Sprite;

class QorvFriendManager final : public MonoSingleton<QorvFriendManager>, public IFriendManager {
  QORV_TYPE(QorvFriendManager, MonoSingleton<QorvFriendManager>)
 public:
  using RecommendCriteria = LocalPlayerHandle::RecommendCriteria;
  using RequestCallback = LocalPlayerHandle::RequestCallback;

  static constexpr size_t UPDATE_BATCHING_LIMIT = 10;  // summaries that are asked for at once

  QorvFriendManager();
  ~QorvFriendManager() override;
  static Ref<QorvFriendManager> CreateSingleton();
  bool DestroyGameObjectOnQuit() const override { return false; }

  Ref<Sprite> DefaultIcon() const;
  static bool HasLocalPlayerHandle();
  static bool HasUsername();

  // --- Summaries ---
  // The record of a player, always the same one; none for somebody without a name. That of the player himself is up to
  // date, the others are filled by UpdateFriends.
  QorvFriendData* GetFriendData(IAuthUser* a_user);
  void RemoveFriendData(QorvFriendData* a_data);
  // Those that are missing or five minutes old. False: there are none, or an update is under way; nobody is told then.
  bool UpdateFriends(std::function<void()> a_onFriendsUpdated, bool a_forceUpdate);
  void SendGetFriendData(std::vector<std::string> a_friendIDs, std::function<void()> a_onRequestFinished);

  // --- Friends ---
  static bool CanAddMoreFriends();
  // Accepts the request of the other one, if there is one. Nobody is told when the list is full: ask before.
  void SendFriendRequest(IAuthUser* a_user, RequestCallback a_onRequestComplete);
  // Tells all who are registered. Nothing while another search is under way.
  void GetRecommendedFriends(const RecommendCriteria& a_criteria, int32_t a_maxExpected, bool a_alreadyFriends);
  Event<const PlatformUsers&> OnRecFriendsRetrieved;

  // --- Their towns ---
  // Shows the town; a_isGuildMate only changes how the player is led home. Nothing while another town is on its way.
  void GetFriendTown(IAuthUser* a_user, bool a_isGuildMate);  // these stand in TownVisit.cpp
  void TownVisitFail();                                       // home, and a box

  // --- Gifts ---
  bool CanCollectSocialGifts() override;
  static bool CanSendSocialGifts();
  bool IsGiftValid(const SocialGift* a_gift) override;  // the store knows what it brings
  // Whoever hands over the gifts of a mail says so.
  void NotifyGiftsReceived(const std::string& a_title, const std::string& a_body,
                           const std::vector<Ref<SocialGift>>& a_gifts) override;
  std::function<void()> GiftsReceived;  // after that; one listener, once

  void OnEnabled() override;

 private:
  Routine UpdateFriendsCR(std::function<void()> a_onFriendsUpdated);
  Routine ShowTownCR(Ref<PvPTargetData> a_target, bool a_isGuildMate);
  Routine ShowTownVisitFailMessageAfterTownLoads();

  Ref<Sprite> m_defaultIcon;  // set in the tree
  std::vector<Ref<QorvFriendData>> m_friendDataList;
  Ref<QorvFriendData> m_localPlayerFriendData;
  bool m_updatingFriends = false;
  bool m_requestingRecFriends = false;
};

}  // namespace qorv
