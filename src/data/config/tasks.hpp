// Tasks, the words of the guide who leads a new lord, and the buttons that tasks unlock.
#pragma once

#include "data/config.hpp"

#include <utility>

enum TaskType : int
{
    TASK_MAIN = 1,
    TASK_SIDE = 2,
    TASK_DAILY = 3
};

struct TaskRow
{
    static const Table<TaskRow> TABLE;

    TaskId id;
    int type = 0; // a TaskType
    int sort = 0;
    std::string name;
    std::string gole; // what is to be done, in few words
    std::string desc;
    std::string comConType; // where it is done: "kind:parameter"
    std::string picture;    // for a goal that names no building
    int taskMark = 0;       // other than 0: a hand points it out
    std::string titleColor; // "red:green:blue:alpha"
    int acceptOpen = 0;     // the `OpenButtonID` that it unlocks when it begins
    int exchange = 0;       // and when its reward is taken
    // For the realm:
    int count = 1; // how often or how many
    int ever = 0;  // 1: what was done before it began counts too
    std::vector<std::pair<ItemId, std::int64_t>> awards;
    TaskId next; // follows when its reward is taken

    void read(ConfigRow& in);
};

using GuideTextId = Id<struct GuideTextRow>;

struct GuideTextRow
{
    static const Table<GuideTextRow> TABLE;

    GuideTextId id;
    std::string desc;

    void read(ConfigRow& in);
};

struct ButtonRow
{
    static const Table<ButtonRow> TABLE;

    int id = 0; // one of `OpenButtonID_…`
    std::string icon;

    void read(ConfigRow& in);
};
