// What plays on a button of the display by itself; each of these fits DisplayButton::made.
#pragma once

class Node;

void addGlow(Node& button);      // sparks until the day's first tap: something happens there
void addOfferGlow(Node& button); // the same, on the larger disc of an offer
void addRays(Node& button);      // behind the icon: a treasure
