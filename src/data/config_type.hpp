// The kinds of configuration tables. They are loaded in this order.
#pragma once

enum class CfgType
{
    ETC = 3,            // items
    LEVEL = 6,          // lord levels
    COUNTRY = 11,       // countries
    BUILDING = 12,      // one row a building and level
    BUILDING_SHOP = 13, // what the build shop offers
    CITY_RAND_RESOURCE = 14,
    TECH_UPDATE = 15, // one row a research and level
    CFG_SOLDIER = 16, // soldiers and traps
    TASK_LIST = 21,
    CFG_BUILDING_INFO_TITLE = 101,
    CFG_CONST = 102,
    LORD_INFO = 103, // names of the lord's properties
    BUILDING_TIPS = 104,
    SYS_NOTICE = 106,
    GUIDE_TEXT = 120,
    BUILDING_QUEUE_DATA,
    BUTTONSTATUS, // feature buttons
    LANGUAGECONFIG,
    PUSH_NOTIFICATION,
    PUSH_NOTIFICATION_SELECT,
    TECH_TYPES,   // fields of research by building
    SERVANT_BOOK, // heroes
    SERVANT_EXP,
    SERVANT_STAGE,
    HERO_SKILL,
    COUNT
};
