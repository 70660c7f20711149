// The lord: countries to choose from, levels, and the names of what can be improved.
#pragma once

#include "data/config.hpp"

#include <utility>

struct CountryFeature
{
    std::string image;
    std::string title;
    std::string text;
};

struct CountryRow
{
    static const Table<CountryRow> TABLE;

    CountryId id;
    std::string name;
    std::vector<CountryFeature> desc;
    std::vector<std::string> ext;                       // 2 and 3: what it is famous for; 5: whom it suits
    std::vector<SoldierId> specialTroop;                // one for each feature
    std::vector<HeroId> specialHero;                    // one for each feature
    std::vector<std::pair<std::string, double>> extPer; // what its lords are better at
    int specialUnit = 0; // the kind of soldiers that it is famous for; 98: those of wonders

    void read(ConfigRow& in);
};

struct LevelRow
{
    static const Table<LevelRow> TABLE;

    int id = 0;           // the level
    std::int64_t exp = 0; // from the one below to it
    std::vector<std::pair<ItemId, std::int64_t>> rewards;

    void read(ConfigRow& in);
};

// Properties that buildings, research, heroes and gear improve.
struct LordInfoRow
{
    static const Table<LordInfoRow> TABLE;

    std::string id; // the property's name, column `key`
    std::string name;
    bool isPercent = false; // 0.1 is 10 %
    bool isSwitch = false;  // 1 is on; a 3 in the column `isPercent`
    int typeId = 1;         // its section in the lord's details: 1 general, 2 economy, 3 military
    int order = 1000;       // and its place there, column `id`

    void read(ConfigRow& in);
};

inline constexpr std::string_view PROPERTYVALUE_BUILDTIME = "BuildTime"; // shares by which times shrink
inline constexpr std::string_view PROPERTYVALUE_TECHTIME = "TechTime";
inline constexpr std::string_view PROPERTYVALUE_TRAINTIME = "TrainTime";
inline constexpr std::string_view PROPERTYVALUE_TREATTIME = "TreatTime";
inline constexpr std::string_view PROPERTYVALUE_TRAPTIME = "TrapTime";
inline constexpr std::string_view PROPERTYVALUE_FREETIME = "FreeTime"; // seconds that finish free of charge
inline constexpr std::string_view PROPERTYVALUE_TREATGOODSREDUCE = "TreatGoodsReduce";
inline constexpr std::string_view PROPERTYVALUE_BARRACKTRAINTIME = "BarrackTrainTime";
inline constexpr std::string_view PROPERTYVALUE_RANGETRAINTIME = "RangeTrainTime";
inline constexpr std::string_view PROPERTYVALUE_HORSETRAINTIME = "HorseTrainTime";
inline constexpr std::string_view PROPERTYVALUE_GIEGETRAINTIME = "SiegeTrainTime";
inline constexpr std::string_view PROPERTYVALUE_WONDERTRAINTIME = "WonderTrainTime";
inline constexpr std::string_view PROPERTYVALUE_OUTTYPE1 = "OutType1"; // output: lumber, food, stone, all
inline constexpr std::string_view PROPERTYVALUE_OUTTYPE2 = "OutType2";
inline constexpr std::string_view PROPERTYVALUE_OUTTYPE3 = "OutType3";
inline constexpr std::string_view PROPERTYVALUE_OUTTYPEALL = "OutTypeAll";
inline constexpr std::string_view PROPERTYVALUE_OUTTYPELIMIT = "OutTypeLimit"; // what resource buildings hold
inline constexpr std::string_view PROPERTYVALUE_MAPOUTTYPEFOOD = "MapOutTypeFood"; // what land brings an hour
inline constexpr std::string_view PROPERTYVALUE_MAPOUTTYPEWOOD = "MapOutTypeWood";
inline constexpr std::string_view PROPERTYVALUE_MAPOUTTYPESTONE = "MapOutTypeStone";
inline constexpr std::string_view PROPERTYVALUE_MAPOUTTYPEGOLD = "MapOutTypeGold";
inline constexpr std::string_view PROPERTYVALUE_BINGLIADD = "BingliAdd"; // soldiers in one march
inline constexpr std::string_view PROPERTYVALUE_TROOPSADD = "TroopsAdd"; // marches at a time
inline constexpr std::string_view PROPERTYVALUE_EDITTROOPS = "EditTroops";
inline constexpr std::string_view PROPERTYVALUE_CARRY = "Carry";
inline constexpr std::string_view PROPERTYVALUE_COSTFOOD = "CostFood";
inline constexpr std::string_view PROPERTYVALUE_SPEED = "Speed"; // of marches: all, against monsters, lords
inline constexpr std::string_view PROPERTYVALUE_SPEEDPVE = "SpeedPve";
inline constexpr std::string_view PROPERTYVALUE_SPEEDPVP = "SpeedPvp";
inline constexpr std::string_view PROPERTYVALUE_SHIPLOAD = "ShipLoad";
inline constexpr std::string_view PROPERTYVALUE_SHIPSPEED = "ShipSpeed";
// Of soldiers by their kind, 1 infantry to 4 siege, of all (5), and of those that belong to a wonder.
inline constexpr std::string_view PROPERTYVALUE_ATKBIGTYPE1 = "AtkBigType1";
inline constexpr std::string_view PROPERTYVALUE_ATKBIGTYPE2 = "AtkBigType2";
inline constexpr std::string_view PROPERTYVALUE_ATKBIGTYPE3 = "AtkBigType3";
inline constexpr std::string_view PROPERTYVALUE_ATKBIGTYPE4 = "AtkBigType4";
inline constexpr std::string_view PROPERTYVALUE_ATKBIGTYPE5 = "AtkBigType5";
inline constexpr std::string_view PROPERTYVALUE_ATKEXTYPE = "AtkExType";
inline constexpr std::string_view PROPERTYVALUE_DEFBIGTYPE1 = "DefBigType1";
inline constexpr std::string_view PROPERTYVALUE_DEFBIGTYPE2 = "DefBigType2";
inline constexpr std::string_view PROPERTYVALUE_DEFBIGTYPE3 = "DefBigType3";
inline constexpr std::string_view PROPERTYVALUE_DEFBIGTYPE4 = "DefBigType4";
inline constexpr std::string_view PROPERTYVALUE_DEFBIGTYPE5 = "DefBigType5";
inline constexpr std::string_view PROPERTYVALUE_DEFEXTYPE = "DefExType";
inline constexpr std::string_view PROPERTYVALUE_HPBIGTYPE1 = "HpBigType1";
inline constexpr std::string_view PROPERTYVALUE_HPBIGTYPE2 = "HpBigType2";
inline constexpr std::string_view PROPERTYVALUE_HPBIGTYPE3 = "HpBigType3";
inline constexpr std::string_view PROPERTYVALUE_HPBIGTYPE4 = "HpBigType4";
inline constexpr std::string_view PROPERTYVALUE_HPBIGTYPE5 = "HpBigType5";
inline constexpr std::string_view PROPERTYVALUE_HPEXTYPE = "HpExType";
