// Every record that is stored or sent, in one table.
#include <gtest/gtest.h>

#include "data/backend/ApiModels.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/IapPackageEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/core/Log.h"
#include "engine/core/json/Json.h"

namespace quillon {
namespace {

/// A record's text with a value of its own for each member, as it has to come back.
struct Form {
  // The record as JSON, which is both what is read and what has to be written. The comparison is
  // by bytes, so there are no spaces, and the members stand in the order in which ToJson writes
  // them: swapping two keys here breaks the test, even though the JSON means the same.
  const char* Text;
  // Points to ReadAndWrite for the record's type. The type is hidden behind this one signature,
  // which lets unrelated records share a table. A text paired with the wrong record still
  // compiles, and shows only when the test runs.
  std::string (*ReadAndWrite)(std::string_view);
};

// Takes a text the whole way: read, copied, compared with its copy, and written from the copy.
// Failures are answered in words and not asserted here, because the caller compares the answer
// with the text. Neither phrase is JSON, so it can't pass for a form, and the mismatch prints the
// reason.
template <class T>
std::string ReadAndWrite(std::string_view text) {
  // Empty when no record could be made of the text. A single damaged value doesn't lead here, as
  // OneDamagedValueCostsOnlyItself shows: it leaves a record and a warning.
  auto record = FromJson<T>(text);
  if (!record) return "unreadable";
  // The copy is what gets compared and written, so a member that is lost in copying shows up as a
  // difference or as a changed text.
  const T copy = *record;
  return AreEqual(copy, *record) ? ToJson(copy) : "differs from its copy";
}

// The keys stand in saved games, or are agreed with the servers: none of these texts may ever change.
const Form forms[] = {
    {R"({"le":12,"nap":true,"se":{"sm":true,"mm":false,"vd":true,"gr":false},"dic":3,"la":4,"cda":5,)"
     R"("lva":{"ve":"LDS001_001","va":2},"dva":{"ve":"","va":0},"bte":{"SavedGroup":-1,"IsDefault":1},"ler":2,"dds":-1,)"
     R"("ddr":1,"ub":[0,2],"ab":2,"ip":"android","iv":"2.0.1","id":1700000000000,"sng":true,"lpd":1700000001,)"
     R"("dcl":1700000002,"cse":{"ats":[0,3],"sts":3},"llb":2,"dce":{"cdc":{"3/2025":"3-5,10"},"ltd":1700000003}})",
     ReadAndWrite<UserEntity>},
    {R"({"id":1,"li":5,"co":1250,"st":2,"lk":300,"cc":7,"lc":1700000000000.5})", ReadAndWrite<CurrencyEntity>},
    {R"({"pbe":[{"pbt":1,"pbq":2}],"gbe":[{"gbt":4,"gbq":9}],"ggb":true,"gpb":false})", ReadAndWrite<BoosterEntity>},
    {R"({"tbl":[{"tba":true,"sms":1700000000001,"ems":1700000000002,"pbt":4,"wt":60000,"gv":6,"ls":[{"b":1,"e":2}]}],)"
     R"("lr":{"id":"1b2d","t":1700000000000,"u":4},"cmp":[{"f":9,"st":1700000000,"a":true,"sms":1700000000001,)"
     R"("ems":1700000000002,"gv":6,"ls":[{"b":1,"e":2}]}]})",
     ReadAndWrite<TimedBoosterEntity>},
    {R"({"ipb":[1],"igb":[4,2],"it":[8],"ic":[],"cts":[0,41],"rft":false,"sft":[{"HandlerId":9,"TutorialId":101}],"rnb":true})",
     ReadAndWrite<TutorialEntity>},
    {R"({"MetaLevel":4,"WaitingNewCharacter":true,"CompletedMetaTaskItemEntities":[{"TaskNo":1,"Level":4,)"
     R"("SelectedOptionIndex":2}],"LastActiveTaskItems":[{"TaskNo":2,"Level":4,"SelectedOptionIndex":0}],"dlc":true,)"
     R"("opl":{"MakeoverBundlePopup":2,"SuperDealPopup":1},"ops":{"TrendyBundlePopup":3}})",
     ReadAndWrite<MetaEntity>},
    {R"({"pie":[{"pid":3,"nm":"Coins","prc":499,"api":"coins_1","ios":"coins.1","pt":1700000000000}],"ei":2,)"
     R"("sot":[{"st":3,"t":1700000000001}],"so":{"id":1,"tr":2,"te":3,"p":true},"fpd":1700000000002,"lwo":30,)"
     R"("es":1700000000003,"el":[{"csd":1700000000004,"ei":3,"ced":1700000000005}],"ee":1700000000006})",
     ReadAndWrite<ShopEntity>},
    {R"({"lps":true,"iap":[{"pid":"coins_1","lop":"4,99 €"}],"ios":["no_ads"],"gtx":["t1","t2"]})",
     ReadAndWrite<IapPackageEntity>},
    {R"({"dr":{"cst":1,"ct":2,"tp":3,"sb":4},"lfe":{"a":true,"csd":4,"cls":5,"cc":[5],"ww":true,"str":6,"pcs":7,"uc":[{"s":5,)"
     R"("rt":1,"ci":2,"cr":[{"t":4,"q":8}],"gb":[{"t":2,"q":1}],"pb":[{"t":0,"q":3}],"tb":[{"t":3,"d":60}]}],)"
     R"("hs":8,"hws":2,"lr":[{"a":true,"csd":3,"cls":2,"cc":[2],"ww":false,"str":1,"pcs":0,"uc":[],"hs":1,"hws":0,)"
     R"("lr":[],"ced":4}],"ced":6},"fe":{"lfa":true,"fww":false,"lfs":9,"lcs":2,"lcc":[1],"lcp":40,"sfc":[2],"flr":[{"lfa":true,)"
     R"("fww":false,"lfs":8,"lcs":1,"lcc":[],"lcp":4,"sfc":[],"flr":[],"lfe":9,"lpp":0}],"lfe":10,"lpp":15},"feb":null,"clg":[10,20],)"
     R"("pb":{"lmp":true,"lap":1.5,"lri":2,"pb":true,"cpp":70,"lpp":60},"ss":true})",
     ReadAndWrite<RewardMechanicEntity>},
    {R"({"se":{"is":true,"sd":{"led":null,"cul":1,"cup":1,"tic":[8],"gis":[],"uci":false,"scr":false,"rcr":0,)"
     R"("uvs":"LDS001_001","lct":1735689600},"htl":[{"TileItemData":{"grd":{"x":4,"y":6},"la":1,"ph":1,"id":3,)"
     R"("std":null,"tt":0,"ti":[],"fi":0,"ic":false},"InitialPosition":{"x":0.5,"y":-1.25,"z":0.0}}],)"
     R"("sim":[{"TileSetId":1,"SpriteIndex":2,"AssignedId":3}],"pc":1,"lmi":[{"Index":0,"Sorting":667}],"es":true,)"
     R"("fw":5,"fcs":1799310600,"lf":true,"cd":0},"dse":{"is":false,"sd":null,"htl":null,"sim":null,"pc":0,"lmi":null,)"
     R"("es":false,"fw":0,"fcs":0,"lf":false,"cd":1799020800},"od":[]})",
     ReadAndWrite<GameplayStateEntity>},
    {R"({"ie":{"did":"d","aft":"a","aid":"i","ift":""},"fps":{"fmx":60.0,"fmn":30.5,"fme":58.0,"f40":3,"f30":1,"f20":0},)"
     R"("fss":1,"it":true,"ss":2,"sc":3,"pd":4,"bmu":5,"sii":6,"sri":7,"ifs":true,"rdl":[1,7],"fov":"1.0.0","ari":8,)"
     R"("sfa":true,"sfr":false,"re":{"rpc":1,"rrc":2,"lrl":3},"lss":9,"lsw":10,"lsf":11,"lsi":12,"lsr":13,"lsb":14,)"
     R"("srt":[5],"rce":{"Country":"FI","RemoteConfig":{"Tests":[{"Disabled":false,"ApplyAll":true,"Name":"t",)"
     R"("Exclude":null,"MinVersion":"1.0","RolloutGroup":"","ForceRolloutGroup":"","Items":[{"Probability":30,)"
     R"("Group":"A","Values":[1],"StringValues":null}],"CustomCountries":[{"Countries":["DE"],"ExcludeCountries":true,)"
     R"("Items":null,"RolloutGroup":"B","ForceRolloutGroup":"","ApplyAll":false}]}]},"SelectedTests":[{"TestItem":)"
     R"({"Probability":30,"Group":"A","Values":null,"StringValues":["x"]},"TestName":"t","StaticValue":0,)"
     R"("UseStaticValue":false}]},"dte":{"cl":5,"cls":"2,5","cdg":"B","dtl":[{"dtg":"B","dsl":["l:2,5"],"dgp":10}]},)"
     R"("itu":0.25,"rru":1.5,"asl":300,"adp":900,"lst":1700000000000,"cld":12.5,"dcd":0.0,"ils":1,"ilf":2,"rls":3,)"
     R"("rlf":4,"bls":5,"blf":6,"iss":7,"isf":8,"rss":9,"rsf":10,"CanGetRemoteTime":true,"sta":{"t":1700000000000,"d":2,"u":3}})",
     ReadAndWrite<AnalyticsEntity>},
    {R"({"is_init":true,"player_id":null,"password":null,"level":0,"meta_level":0,"meta_task_max":0,"xp":0,)"
     R"("is_tester":false,"auth_type":0,"play_games_user_id":null,"facebook_user_id":null,"apple_user_id":null,)"
     R"("board":""})",
     ReadAndWrite<ApiModels::DataSaveRequest>},
    {R"({"player_id":"p","password":"w","level":1,"is_tester":true,"xp":2,"kwz":"k","score":3,"competition_score":4,)"
     R"("competition_group":"g"})",
     ReadAndWrite<ApiModels::ScoreRequest>},
    {R"({"rewarded_group":"r","player_id":"p","password":"w","level":1,"is_tester":true,"xp":2,"kwz":"k",)"
     R"("competition_group":"g","is_user_request":true})",
     ReadAndWrite<ApiModels::CompetitionRequest>},
    {R"({"player_id":"p","password":"w","is_tester":true,"display_name":"Zoë","picture":3,"last_pass":4})",
     ReadAndWrite<ApiModels::UpdateRequest>},
    {R"({"is_updated":true,"time":1700000000000,"remote_config":{"ios":null,"android":{"Tests":[]}},)"
     R"("country_code":"FI"})",
     ReadAndWrite<ApiModels::DataSaveResponse>},
    {R"({"player_id":"p","token":"t","display_name":"n","country_code":"FI","country":"Finland","level":1,)"
     R"("is_blocked":true,"is_tester":true,"rank":2,"rank_country":3,"picture":4,"last_pass":5,"score":6,)"
     R"("competition_results":[{"score":7,"group_id":"g","start":8}],"competition_updated":9})",
     ReadAndWrite<ApiModels::LoginResponse>},
    {R"({"player_id":"p","token":"t","display_name":"n","country_code":"FI","country":"Finland","level":1,"rank":2,)"
     R"("rank_country":3,"is_blocked":true,"is_tester":true,"picture":4,"last_pass":5,"score":6,)"
     R"("competition_results":[],"competition_start":7,"competition_end":8})",
     ReadAndWrite<ApiModels::ProfileResponse>},
    {R"({"start":1,"end":2,"is_current":true,"is_active":false,"items":[{"id":"i","player_id":"","display_name":"n",)"
     R"("level":3,"score":4,"picture":5,"last_pass":6}],"group_id":"g"})",
     ReadAndWrite<ApiModels::CompetitionResponse>},
    {R"({"group":{"group_id":"g","start_ts":"s","end_ts":"e"},"leaderboard":[{"player_id":"p","display_name":"n",)"
     R"("picture":1,"last_pass":2,"score":3}],"is_active":true,"previous_group":null,"previous_leaderboard":[]})",
     ReadAndWrite<ApiModels::NewCompetitionResponse>},
};

// A renamed key, another order or a number written differently makes a form fail. The table holds
// values where that is easily missed: 60.0 has to keep its fraction and 1700000000000.5 its half,
// null must not turn into an empty text or list, and the € has to come back as itself, not as an
// escape.
TEST(Records, ComeBackByteForByte) {
  // Stands before the loop, because it has to catch what is logged while the forms are read.
  LogCapture log;
  // Expected and not asserted, so one broken record doesn't hide those after it. The text is a
  // plain pointer, but the other side is a std::string, so the contents are compared and not the
  // addresses.
  for (const auto& [text, readAndWrite] : forms) EXPECT_EQ(readAndWrite(text), text);
  // Equal texts alone don't prove that a value was read: one that was refused and left at its
  // default looks the same if the text holds that default, as a 0 may. A refusal leaves a warning,
  // so the log has to stay empty.
  EXPECT_EQ(log.Text(), "");
}

// The damaged values stand between good ones, which also shows that reading goes on behind them:
// nap follows a bad le, and sng comes last of all.
TEST(Records, OneDamagedValueCostsOnlyItself) {
  LogCapture log;
  const auto user = FromJson<UserEntity>(R"({"le":"many","nap":true,"se":null,"lva":7,"ub":[1,"x",3],"sng":true})");
  // Asserted, since the lines below look into the record.
  ASSERT_TRUE(user);
  EXPECT_EQ(user->Level, 0);
  EXPECT_TRUE(user->NoAdsPurchased && user->StartedNewGame);
  // The list still has three entries. The unreadable one isn't dropped, which would move those
  // behind it to another index.
  EXPECT_EQ(user->UnlockedBackgrounds.size(), 3u);
  // Four values look odd, yet three warnings are expected: for le, for lva and for the "x". The
  // null for se isn't damage; the table above has null in it too, and is read with an empty log.
  EXPECT_EQ(log.Warnings().size(), 3u) << log.Text();
}

}  // namespace
}  // namespace quillon
