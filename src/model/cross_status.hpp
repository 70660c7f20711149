// Whether the lord is away at the war between the servers.
#pragma once

inline constexpr int mCross_Sever_Out = 0, mCross_Sever = 1;

struct CrossStatusPart
{
    [[nodiscard]] bool isAway() const { return Cross_Sever_Status != mCross_Sever_Out; }

    int Cross_Sever_Status = mCross_Sever_Out;
};
