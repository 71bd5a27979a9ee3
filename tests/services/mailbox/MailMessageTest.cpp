#include "services/mailbox/MailMessage.h"

#include <gtest/gtest.h>

#include "services/friends/SocialGift.h"
#include "services/mailbox/MailFactory.h"

namespace qorv::Mailbox {
namespace {

Ref<Message> Read(const std::string& a_text) {
  return Message::CreateMessageFromJson(Json::Parse(a_text));
}

TEST(MailMessageTest, ReadsActionsListedInConsumed) {
  const Ref<Message> message = Read(
      R"({"action":{"Gift":{"A":1},"Left":{},"consumed":{"Gift":false,"items":true},"items":[{"a":1},{"b":2},{"c":3}]}})");
  ASSERT_EQ(message->Attachments.size(), 2U);
  const Attachment& gift = *message->Attachments[0];
  EXPECT_EQ(gift.Action, "Gift");
  EXPECT_FALSE(gift.Consumed);
  EXPECT_EQ(gift.JSON->size(), 1U);
  const Attachment& items = *message->Attachments[1];
  EXPECT_TRUE(items.Consumed);
  EXPECT_EQ(items.JSON->size(), 3U);
  EXPECT_TRUE(Read(R"({"action":{"Gift":{"A":1}}})")->Attachments.empty());
  EXPECT_TRUE(Read(R"({"action":"broken"})")->Attachments.empty());
}

TEST(MailMessageTest, CombinesGiftsOfSameProduct) {
  const Ref<Message> message =
      Read(R"({"action":{"consumed":{"Gift":false,"items":false},"Gift":[{"A":1,"B":2},{"A":4}],)"
           R"("items":{"templateId":"A","quantity":8}}})");
  const auto letter = New<MailFactory::CustomerSupportMessage>(*message);
  ASSERT_EQ(letter->Gifts().size(), 2U);
  EXPECT_EQ(letter->Gifts()[0]->Quantity(), 13);
  EXPECT_EQ(letter->Gifts()[1]->Quantity(), 2);
}

TEST(MailMessageTest, CacheFormatKeepsAllFields) {
  const std::string record =
      R"({"category":"automatic","unread":"TRUE","priority":"high","deleteMode":2,"createTime":"5","expirationTime":7,)"
      R"("daysUntilExpiration":3,"messageKey":"K","sender":"S","subject":"Hi","body":"You",)"
      R"("action":{"consumed":{"Gift":false},"Gift":{"A":1}}})";
  const Ref<Message> message = Read(record);
  EXPECT_TRUE(message->Unread);
  EXPECT_TRUE(message->HighPriority);
  EXPECT_TRUE(message->IsClientOnly());
  EXPECT_TRUE(message->IsAutomatic());
  const Json kept = Json::Parse(message->GetFullJSON());
  EXPECT_EQ(kept["unread"].AsText(), "true");
  EXPECT_EQ(kept["priority"].AsText(), "high");
  EXPECT_EQ(Read(kept.ToText())->GetFullJSON(), kept.ToText());
  EXPECT_FALSE(Read(R"({"priority":"High"})")->HighPriority);
  EXPECT_EQ(Read("{}")->ExpirationTime, 0U);
}

}  // namespace
}  // namespace qorv::Mailbox
