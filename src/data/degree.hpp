#pragma once

// A lord's rank in an alliance. The smaller the number, the higher.
enum Degree : int
{
    DEGREE_NONE = 0,
    DEGREE_LEADER = 1,
    DEGREE_DEPUTY = 2,
    DEGREE_OFFICER = 3,
    DEGREE_MEMBER = 4
};
