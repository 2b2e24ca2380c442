export * as contracts from './contracts'
export * as entityData from './entityData'
export * as palletizing from './palletizing'
export * as shell from './shell'
