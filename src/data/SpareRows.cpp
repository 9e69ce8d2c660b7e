/*
 * Instantiates RegisterStruct for the row types listed here by building one constant during static
 * initialization; nothing else in the code reads it.
 */
#include "data/SpareRows.h"

#include "data/CharacterRecords.h"
#include "data/Guild.h"
#include "data/RankRows.h"
#include "data/SmallTables.h"

namespace {
// Building a Known runs the constructor of each RegisterStruct base, in list order. Naming a type
// twice won't compile, since a direct base can't repeat.
template <class... Rows>
struct Known : RegisterStruct<Rows>... {};
const Known<ItemBase, Name, Pet, PetLevel, PetRank, Mail, MailRewards, MapDrop, Pattern, GunData, GVEMap,
            GVEMonsterBron, GVEReward, GuildApply, GuildRecord, GuildOfferInfo, GuildProfit, GuildReward, GuildShop,
            GuildShopItem, GuildUpGradeInfo, LdTaskBase, Nsjjl, Amplifierreinforcement, Amplifiersynthesis,
            SystemNotice, PictureFrame, Sjk, AchieveShop, WeekSignReward, StraightReward, ActivityBox, MapItemPosition,
            BombData, Attack, PetSkill, PetSkillLevel, Xndzl, Xnlj, Xnzdrw, RankUp, RankAcquire, Arm, Xnzxlh,
            PointDesign, CharacterItem, CharacterEquip, CharacterRunePage, CharacterRune, CharacterConfigInfo,
            CharacterInnate, CharacterProperty, CharacterEvent, CharacterGveFight, CharacterTask, CharacterLdTask,
            CharacterPetKill, CharacterPictureFrame>
    known;
}  // namespace
