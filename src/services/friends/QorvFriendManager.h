// Loads summaries of other players (rank, rating, town level), grants gifts, and opens the towns of friends. The
// friendships themselves are stored in LocalPlayerHandle.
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

  static constexpr size_t UPDATE_BATCHING_LIMIT = 10;  // maximum number of summaries per request

  QorvFriendManager();
  ~QorvFriendManager() override;
  static Ref<QorvFriendManager> CreateSingleton();
  bool DestroyGameObjectOnQuit() const override { return false; }

  Ref<Sprite> DefaultIcon() const;
  static bool HasLocalPlayerHandle();
  static bool HasUsername();

  // --- Player summaries ---
  // Always returns the same object for the same player, or null for a user without a name. The local player's data is
  // up to date; that of other players is loaded by UpdateFriends.
  QorvFriendData* GetFriendData(IAuthUser* a_user);
  void RemoveFriendData(QorvFriendData* a_data);
  // Loads summaries that are missing or older than five minutes. Returns false, without calling the callback, if there
  // are none, or if an update is already running and a_forceUpdate is false.
  bool UpdateFriends(std::function<void()> a_onFriendsUpdated, bool a_forceUpdate);
  void SendGetFriendData(std::vector<std::string> a_friendIDs, std::function<void()> a_onRequestFinished);

  // --- Friends ---
  static bool IsFriendListLoaded();  // false until the friend service has responded
  static bool CanAddMoreFriends();   // false if the friend list is full or not loaded
  // If a_user has sent a friend request, accepts it. The callback is not called if the friend list is full; see
  // CanAddMoreFriends.
  void SendFriendRequest(IAuthUser* a_user, RequestCallback a_onRequestComplete);
  // Raises OnRecFriendsRetrieved. Does nothing while another search is running.
  void GetRecommendedFriends(const RecommendCriteria& a_criteria, int32_t a_maxExpected, bool a_alreadyFriends);
  Event<const PlatformUsers&> OnRecFriendsRetrieved;

  // --- Visiting towns (TownVisit.cpp) ---
  // Shows the town. a_isGuildMate only affects the way back to the player's own town. Does nothing while another town
  // is loading.
  void GetFriendTown(IAuthUser* a_user, bool a_isGuildMate);
  void TownVisitFail();  // returns to the player's town and shows a message

  // --- Gifts ---
  bool CanCollectSocialGifts() override;
  static bool CanSendSocialGifts();
  bool IsGiftValid(const SocialGift* a_gift) override;  // true if the store knows the gift's SKU
  // Must be called after the gifts of a mail have been requested. Calls GiftsReceived.
  void NotifyGiftsReceived(const std::string& a_title, const std::string& a_body,
                           const std::vector<Ref<SocialGift>>& a_gifts) override;
  std::function<void()> GiftsReceived;  // called once, by the next NotifyGiftsReceived

  void OnEnabled() override;

 private:
  Routine UpdateFriendsCR(std::function<void()> a_onFriendsUpdated);
  Routine ShowTownCR(Ref<PvPTargetData> a_target, bool a_isGuildMate);
  Routine ShowTownVisitFailMessageAfterTownLoads();

  Ref<Sprite> m_defaultIcon;  // set by the .tree file
  std::vector<Ref<QorvFriendData>> m_friendDataList;
  Ref<QorvFriendData> m_localPlayerFriendData;
  bool m_updatingFriends = false;
  bool m_requestingRecFriends = false;
};

}  // namespace qorv
