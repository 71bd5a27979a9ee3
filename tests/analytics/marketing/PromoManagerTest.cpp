#include "analytics/marketing/PromoManager.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "services/login/LoginIDs.h"

namespace qorv {
namespace {

struct PromoManagerTest : testing::Test {
  TestClock clock;
  PromoManager& manager = PromoManager::Get();
  const Ref<PromoConfigurationData> promotions = New<PromoConfigurationData>();

  PromoManagerTest() {
    LoginIDs::SetCID("C1");
    promotions->m_promoItems.resize(3);  // the last one has no name
    PromoConfigurationItem& one = promotions->m_promoItems[0];
    one.m_promotionID = "one";
    one.m_subArts = {{"", 5}, {"shop", 6}};
    one.m_triggerCount = 2;
    one.m_inactiveTimeSeconds = 600;
    one.m_timeBetweenTriggers = 60;
    promotions->m_promoItems[1].m_promotionID = "off";
    promotions->m_promoItems[1].m_state = PromotionState::Disabled;
    Begin();
  }
  void Begin() {
    manager.SetPromotions(promotions);
    manager.Prepare();
  }
  std::string After(int a_seconds) {
    clock.Frames(a_seconds, 1);
    return manager.GetActivePromo();
  }
};

TEST_F(PromoManagerTest, PausesPromotionAfterMaximumCount) {
  EXPECT_EQ(After(0), "one");
  EXPECT_EQ(After(30), "");
  EXPECT_EQ(After(30), "one");
  EXPECT_EQ(After(599), "");
  clock.Frames(2);
  Begin();  // loads the stored data again
  EXPECT_EQ(After(1), "one");
  EXPECT_EQ(After(60), "one");
}

TEST_F(PromoManagerTest, DoesNotShowDisabledPromotion) {
  EXPECT_EQ(manager.GetSubArtTID("one", "shop"), 6);
  EXPECT_EQ(manager.GetSubArtTID("one", ""), 0);
  EXPECT_EQ(manager.GetMainArtTID("one"), 0);
  EXPECT_EQ(manager.GetAllPromoIds(false), std::vector<std::string>{"one"});
  manager.DisablePromo("one");
  EXPECT_EQ(After(700), "");
  EXPECT_TRUE(manager.GetAllPromoIds(false).empty());
  EXPECT_EQ(manager.GetAllPromoIds(true), std::vector<std::string>{"one"});
}

}  // namespace
}  // namespace qorv
