// What a march is doing, as the servers number it. Single marches, rallies and events share one numbering; a
// request names the status that the march shall begin with.
#pragma once

enum TroopLineType : int // who marches
{
    TROOP_LINE_TYPE_ARMY = 1,
    TROOP_LINE_TYPE_HERO = 2
};

enum MarchStatus : int
{
    EXPED_STATE_BACKHOME = 40,
    EXPED_STATE_PILLAGE = 41, // exploring
    EXPED_STATE_OCC = 42,     // on the way to attack
    EXPED_STATE_STATION = 43, // on the way to a place to hold
    EXPED_STATE_STATIONED = 44,
    EXPED_STATE_COLLECTING = 45,
    EXPED_STATE_ARCH = 46, // on the way to an excavation
    EXPED_STATE_FORT = 47,
    EXPED_STATE_ARCHING = 48,
    TEAM_SPY = 50,
    EXPED_STATE_MOBILIZE = 73, // soldiers move from one place of the lord's to another
    STRONG_ARMY_RETURN = 74,
    BOSS_OCCUPATION = 84,

    // Rallies: the leader waits, marches, and what their members do meanwhile
    TEAM_WAIT = 87,
    TEAM_RUN = 88,
    TEAM_DEFENS = 90,
    TEAM_ARMY_DEFENS = 91,
    TEAM_ARMY_JOIN = 92,
    TEAM_ARMY_WAIT = 93,
    TEAM_ARMY_DEFENS_WAIT = 95,

    HERO_EXPER = 104,
    THRONE_SINGLE_BATTLE = 121,
    THRONE_DEFEND = 122,
    THRONE_TEAM_WAIT = 123,
    THRONE_TEAM_RUN = 124,
    THRONE_TEAM_DESTORY = 125,
    THRONE_TEAM_JOIN = 126,
    GODGENERAL_BATTLE_MASS = 160,
    GODGENERAL_BATTLE_BACK = 163,
    GODGENERAL_WAIT = 165, // and the states of that battle
    GODGENERAL_FIGHT = 166,
    GODGENERAL_REST = 167,
    GODGENERAL_OVER = 169,
    CITY_TRADING = 178,
    CITY_TRADING_BACK = 179,
    SPRING_FESTIVAL_ATTACK = 182,
    MUMBO_ATTACK = 216,

    // The god-generals' battle again: the marches in it, and the teams that they belong to
    HERO_FIGHT_LINE_JOIN = GODGENERAL_BATTLE_MASS,
    HERO_FIGHT_LINE_WAIT = 161,
    HERO_FIGHT_LINE_BACK = GODGENERAL_BATTLE_BACK,
    HERO_FIGHT_TEAM_NORMAL = 164,
    HERO_FIGHT_TEAM_WAIT = GODGENERAL_WAIT,
    HERO_FIGHT_TEAM_FIGHT = GODGENERAL_FIGHT,
    HERO_FIGHT_TEAM_SLEEP = GODGENERAL_REST,
    HERO_FIGHT_TEAM_END = GODGENERAL_OVER,
    HERO_FIGHT_LINE_REMOVE = 170
};

// Whom a march goes against: its `armyType`.
enum ArmyType : int
{
    ARMYTYPEPVE = 1, // monsters and events
    ARMYTYPEPVP = 2,
    ARMYTYPEPVEANDPVP = 3
};
