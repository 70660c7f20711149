// A new player chooses a country; the game server has asked for it. The city follows.
#pragma once

void showCountryChoice();
