/*
 * Pins down what the generated messages look like on the wire and what the services are called,
 * without any connection. Messages are built from JSON and compared byte by byte, so a changed
 * field number, JSON name or enum value shows up at once. Other tests read prepared bytes and list
 * the methods from the descriptors.
 */
#include <hc/app_alert.grpc.pb.h>
#include <identity.grpc.pb.h>
#include <tb/tb_profile.grpc.pb.h>
#include <tb_identity.grpc.pb.h>

#include <google/protobuf/util/json_util.h>

using namespace Tollwork::Meta::Protocol;

namespace {
// A failed parse is recorded, but the message is returned all the same, with whatever was read
// until then.
template <class Message>
Message Received(const std::string& bytes) {
  Message message;
  EXPECT_TRUE(message.ParseFromString(bytes));
  return message;
}

struct Sent {
  std::string message, json, bytes;  // in hexadecimal
};
// A tag is the field number times eight plus the wire type. For "A0 06" the low seven bits give
// 0x20 + 6 * 128 = 800, so mutationResponseMask is field 100 with type 0. The item slot's "18 00"
// shows that an index of 0 is written and not left out, so the receiver can tell it from an absent
// one.
TEST(Protocol, NumbersOfTheFields) {
  for (const auto& [name, json, bytes] : std::vector<Sent>{
           {"DtoCreateProfileRequest", R"({"analyticsId":"b","identities":[{"platformName":"DEVICE","uid":"a"}]})",
            "12 01 62 22 05 18 01 22 01 61"},
           {"DtoItemSlotChange", R"({"hostItemId":"a","deletedIndex":0})", "0A 01 61 18 00"},
           {"DtoCompensationNotification.CompensationGoods", R"({"item":""})", "12 00"},
           {"DtoChangeNicknameRequest", R"({"mutationResponseMask":1})", "A0 06 01"},
           {"DtoProfileMutation", R"({"revision":"1","profile":{},"profileChanges":[{}]})", "08 01 12 00 22 00"},
           {"DtoBaseProfile", R"({"id":"a","isDeveloper":true,"clan":{},"isTest":true})",
            "0A 01 61 50 01 9A 01 00 A0 01 01"},
           {"DtoLinkIdentity.Response", R"({"error":"IDENTITY_ALREADY_USED"})", "08 00"},
           {"Tb.DtoShowProfile.Response", R"({"profile":{"saveVersion":3}})", "12 02 20 03"},
           {"Tb.DtoCreateProfileResponse", R"({"secretKey":"k","rewards":[{"items":["a"]}],"saveDateTs":"5"})",
            "0A 01 6B 22 03 2A 01 61 38 05"},
           {"Tb.DtoDeleteAccount.Request", "{}", ""}}) {
    // Types are found by their full name at run time, so a new row needs no code of its own. Only
    // types linked into the program are found.
    const auto* type =
        google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("Tollwork.Meta.Protocol." + name);
    ASSERT_TRUE(type) << name;
    // New hands over ownership, which the pointer takes.
    const std::unique_ptr<google::protobuf::Message> message(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
    EXPECT_TRUE(google::protobuf::util::JsonStringToMessage(json, message.get()).ok()) << name;
    std::string sent;
    for (const unsigned char byte : message->SerializeAsString()) sent += fmt::format("{:02X} ", byte);
    // Every byte is printed with a space behind it, so the expected text gets one too, except for
    // an empty message, which prints nothing.
    EXPECT_EQ(sent, bytes.empty() ? "" : bytes + " ") << name;
  }
}

TEST(Protocol, TheLastOfSeveralAnswersHolds) {
  // Both fields belong to one oneof, so the later one replaces the error read first. The length is
  // given because the bytes end in a zero, at which a plain literal would be cut off.
  const auto attached = Received<DtoAttachIdentity::Response>(std::string("\x08\x01\x12\x00", 4));
  EXPECT_EQ(attached.result_case(), DtoAttachIdentity::Response::kProfileMutation);
  EXPECT_EQ(Received<DtoAttachIdentity::Response>("\x08\x07").error(), 7);  // a value of later versions
  // Tag 0x28 is field 5, which this message doesn't know, and it comes before field 1. Writing
  // puts the known field first, hence the changed order below.
  const auto unknown = Received<DtoProfileChange>("\x28\x01\x0A\x01\x63");
  EXPECT_EQ(unknown.cause_id(), "c");
  EXPECT_EQ(unknown.SerializeAsString(), "\x0A\x01\x63\x28\x01");  // what it doesn't know is kept, at the end
}

TEST(Protocol, Services) {
  std::string methods;
  // Each file is reached through one of its messages, and its services by position, so their order
  // within the file counts as well.
  for (const auto* service :
       {DtoIdentity::descriptor()->file()->service(0), DtoIdentity::descriptor()->file()->service(1),
        DtoShowProfile::descriptor()->file()->service(0), Tb::DtoShowProfile::descriptor()->file()->service(0),
        Tb::DtoSetSave::descriptor()->file()->service(0), Tb::DtoSetSave::descriptor()->file()->service(1)}) {
    methods += service->full_name() + ":";
    for (int i = 0; i < service->method_count(); ++i) methods += " " + service->method(i)->name();
    methods += "\n";
  }
  EXPECT_EQ(methods, R"(Tollwork.Meta.Protocol.ProfileCreateService: CreateProfile InitProfile
Tollwork.Meta.Protocol.ProfileService: GetProfile ChangeNickname CheckNickname ChangeDisplayName GetAttributes SetAttributes DeleteAccount GetProperties
Tollwork.Meta.Protocol.IdentityService: LinkIdentity ShowProfile GetIdentities AttachIdentity CreateSecret GetProfileByIdentity UpdateAnalyticsId
Tollwork.Meta.Protocol.Tb.TbIdentityService: ShowProfile
Tollwork.Meta.Protocol.Tb.TbProfileCreateService: CreateProfile
Tollwork.Meta.Protocol.Tb.TbProfileService: GetProfileData SetSave GetSave DeleteAccount
)");
}
}  // namespace
