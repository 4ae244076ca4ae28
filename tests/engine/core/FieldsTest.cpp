#include <gtest/gtest.h>

#include <map>

#include "engine/core/Json.h"
#include "engine/core/Log.h"

namespace quillon {

struct UserEntity {
  std::int32_t Level = 0;
  std::string Name;
  bool SoundOn = false;
  std::vector<std::shared_ptr<UserEntity>> Friends;
  using Members = Fields<Field<&UserEntity::Level, "l">, Field<&UserEntity::Name>, Field<&UserEntity::SoundOn, "sng">,
                         Field<&UserEntity::Friends>>;
};

TEST(Fields, WriteAndReadARecord) {
  auto user = FromJson<UserEntity>(R"({"l":3,"Name":"Ann","sng":true,"Friends":[{"l":7},null]})");
  ASSERT_TRUE(user);
  EXPECT_EQ(ToJson(*user),
            R"({"l":3,"Name":"Ann","sng":true,"Friends":[{"l":7,"Name":"","sng":false,"Friends":[]},null]})");
}

}  // namespace quillon
